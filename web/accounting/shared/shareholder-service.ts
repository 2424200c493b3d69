export { ShareholderService } from '../owners/shareholder-service.ts';
