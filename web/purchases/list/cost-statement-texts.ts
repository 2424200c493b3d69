import { defineTexts } from '../../core/i18n/texts.ts';

export const costStatementTexts = defineTexts({
  costStatementHint: [
    'The extra costs are spread over the items by the value of each.',
    'تُوزَّع التكاليف الإضافية على المواد حسب قيمة كل منها.',
  ],
  costStatementTitle: ['Cost statement', 'كشف التكلفة'],
  extraCostPaidFromCash: ['(from the cash box)', '(من الصندوق)'],
  extraCostsTotal: ['Total extra costs', 'إجمالي التكاليف الإضافية'],
  landedLineTotal: ['Real total cost', 'التكلفة الفعلية الإجمالية'],
  landedTotal: ['Full cost of the goods', 'التكلفة الكاملة للبضاعة'],
  landedUnitCost: ['Real unit cost', 'تكلفة الوحدة الفعلية'],
});
