export { UpdateMenuItems } from '../updates/update-menu-items.ts';
