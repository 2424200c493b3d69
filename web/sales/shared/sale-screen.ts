/** The till, for the dashboard that hosts it. */
export { SaleScreen } from '../till/sale-screen.ts';
