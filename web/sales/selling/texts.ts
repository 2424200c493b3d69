import { defineTexts } from '../../core/i18n/texts.ts';

/** Texts of the pieces that several selling screens share. */
export const sellingTexts = defineTexts({
  advancedItemOptions: ['Advanced Item Options', 'خيارات المادة'],
  amountCardDialogHint: [
    'Type the amount being paid — the quantity is worked out from the price per unit.',
    'اكتب المبلغ المدفوع — تُحسب الكمية من سعر الوحدة.',
  ],
  applyDiscount: ['Set Unit Price', 'تحديد سعر الوحدة'],
  applyDiscountHint: ['Recalculate the unit price', 'إعادة حساب سعر الوحدة'],
  belowCostBlock: [
    'New price is below cost — click again to confirm selling at a loss.',
    'السعر الجديد أقل من التكلفة — اضغط مجدداً لتأكيد البيع بخسارة.',
  ],
  confirmSaleAtLoss: ['Confirm Sale at Loss', 'تأكيد البيع بخسارة'],
  confirmSaleAtLossHint: ['This price is below cost', 'هذا السعر أقل من التكلفة'],
  integerOnlyModeNotice: [
    'This shop sells whole units only, so only the unit price can be worked out.',
    'يبيع هذا المحل وحدات كاملة فقط، فلا يُحسب إلا سعر الوحدة.',
  ],
  miscItemCost: ['Cost', 'التكلفة'],
  miscItemCostHint: [
    'If this item actually cost you something, enter it here — otherwise profit is calculated as the full price.',
    'إن كانت لهذه المادة تكلفة عليك فأدخلها هنا — وإلا حُسب السعر كله ربحاً.',
  ],
  miscItemDialogHint: [
    'Sell any unregistered item or service. Enter the price and an optional note that will appear on the invoice.',
    'بع أي مادة أو خدمة غير مسجلة. أدخل السعر وملاحظة اختيارية تظهر على الفاتورة.',
  ],
  miscItemDialogTitle: ['Custom Item / Open Sale', 'مادة حرة / بيع مفتوح'],
  miscItemNote: ['Name / Note on Receipt', 'الاسم أو الملاحظة على الإيصال'],
  miscItemNoteHint: [
    'Printed on the invoice instead of the general-sale wording.',
    'يُطبع على الفاتورة بدل عبارة البيع العام.',
  ],
  miscItemNotePlaceholder: ['e.g. Plastic Bag, Delivery Fee …', 'مثال: كيس، أجرة توصيل …'],
  scanAddedToSale: ['Added to sale', 'أُضيفت إلى البيع'],
  scanPriceCheckOnly: ['Price check only, not added', 'لمعرفة السعر فقط، لم تُضف'],
  sellByAmount: ['Set Quantity', 'تحديد الكمية'],
  sellByAmountHint: ['Calculate quantity from total', 'حساب الكمية من الإجمالي'],
  targetTotalPrice: ['Target Total', 'الإجمالي المطلوب'],
});
