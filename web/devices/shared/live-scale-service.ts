export { LiveScaleService } from '../scale/live-scale-service.ts';
