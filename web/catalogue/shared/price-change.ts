/** Stands for the list of the shop's ordinary prices, whichever that is. */
export const ORDINARY = 0;

/** What one unit of a packaging is to cost in a price list; null takes its price away. */
export interface PriceChange {
  list: number;
  packagingId: number;
  price: number | null;
  currency: string;
}
