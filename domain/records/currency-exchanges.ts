/** Cash of one currency left the drawer, cash of another came in. */
export interface CurrencyExchange {
  id: number;
  /** The day that it counts on: 2026-12-25 */
  effectiveDate: string;
  createdAt: string;
  fromCurrency: string;
  fromAmount: number;
  /** Null for the base currency. */
  fromRate: number | null;
  toCurrency: string;
  toAmount: number;
  toRate: number | null;
  /** In the base currency: what came in less what the cash that left had cost; below 0 it is a loss. */
  realizedGainLoss: number;
  note: string | null;
}

export type ExchangePreview = Pick<CurrencyExchange, 'realizedGainLoss'>;

export interface CurrencyExchangeRequest {
  fromCurrency: string;
  fromAmount: number;
  /** Quoted like the shop's shared rate, which holds where none is sent. */
  fromRate?: number | null;
  toCurrency: string;
  toAmount: number;
  toRate?: number | null;
  note?: string | null;
}
