export { UpdateService } from '../updates/update-service.ts';
