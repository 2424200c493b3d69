export { CurrencyExchangeDialog } from '../exchanges/currency-exchange-dialog.ts';
