export { SaleService } from '../selling/sale-service.ts';
