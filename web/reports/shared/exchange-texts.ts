import { defineTexts } from '../../core/i18n/texts.ts';

/** What the exchange rate did to the profit, in a report and on the dashboard. */
export const exchangeTexts = defineTexts({
  fxGainLossShort: ['Exchange rate', 'سعر الصرف'],
  fxGainLossTooltip: [
    'What changes of the exchange rate earned the shop, or cost it: foreign cash that left the drawer at another rate than it came in at, and debts that were paid or revalued at another rate than their invoice’s. It is already included in net profit.',
    'ما ربحه المحل أو خسره من تغيّر سعر الصرف: نقد أجنبي خرج من الصندوق بسعر غير سعر دخوله، وديون سُدّدت أو أُعيد تقييمها بسعر غير سعر فاتورتها. وهو محسوب ضمن صافي الربح.',
  ],
});
