export { UpdateHint } from '../updates/update-hint.ts';
