import { type CurrencyService } from '../../core/currency/currency-service.ts';
import { ltrIsolate } from '../../core/currency/party-debt.ts';

/** Whether an amount in the display currency reads as more than 0: rates leave a little of rounded ones. */
export const isSeen = (amount: number | null | undefined, currency: CurrencyService): amount is number =>
  currency.formatInMode(Math.abs(amount ?? 0), true) !== currency.formatInMode(0, true);

/** An amount within a text, which no line breaks. */
export const whole = (amount: string): string =>
  ltrIsolate(amount.replaceAll(' ', '\u00a0').replace('-', '-\u2060'));
