/** Tells of sales made without connection that the backend refused. While it is there, the others are sent. */
export { RefusedSales } from '../offline/refused-sales.ts';
