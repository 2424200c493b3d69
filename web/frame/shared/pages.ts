/** For screens that link to others. */
export { Pages } from '../shell/pages.ts';
