/** The catalogue and its stock, kept up to date while a screen is open. */
export { LiveShelves } from '../both-tills/live-shelves.ts';
