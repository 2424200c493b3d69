export { UpdateCenterWidget } from '../updates/update-center-widget.ts';
