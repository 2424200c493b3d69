import { type CurrencyService } from '../../core/currency/currency-service.ts';

/** Whether an amount in the display currency reads as more than 0: rates leave a little of rounded ones. */
export const isSeen = (amount: number | null | undefined, currency: CurrencyService): amount is number =>
  currency.formatInMode(Math.abs(amount ?? 0), true) !== currency.formatInMode(0, true);
