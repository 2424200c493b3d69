export { UpdateDot } from '../updates/update-dot.ts';
