/** The shift that sales and purchases are recorded on. */
export { SaleShift } from '../selling/sale-shift.ts';
