import { defineTexts } from '../../core/i18n/texts.ts';

export const takingBackTexts = defineTexts({
  alreadyReturned: ['Already Returned', 'المُرجع مسبقاً'],
  areYouSureCancel: [
    'Are you sure you want to cancel this transaction?',
    'هل أنت متأكد من إلغاء هذه العملية؟',
  ],
  availableToReturn: ['Available to Return', 'المتاح للإرجاع'],
  cancelBlockedLinkedPayment: [
    'Cannot cancel — {{amount}} has already been paid against this and is still linked to it. Unlink that payment first (in the client/supplier ledger), then cancel.',
    'لا يمكن الإلغاء — تم دفع {{amount}} مسبقاً وهو ما يزال مرتبطاً بهذه الفاتورة. فُك ربط تلك الدفعة أولاً (من كشف حساب العميل/المورد)، ثم أعد المحاولة.',
  ],
  cancelDateUseOriginal: ['It was a mistake', 'كانت بالخطأ'],
  cancelDateUseOriginalHint: [
    "Record the cancellation on the sale's own day, so that day's totals correct themselves. No money moves today.",
    'سجّل الإلغاء على يوم الفاتورة نفسها، فتصحّح إجماليات ذلك اليوم نفسها. لا تتحرك أي نقود اليوم.',
  ],
  cancelDateUseOriginalHintPurchase: [
    "Record the cancellation on the purchase's own day, so that day's totals correct themselves. No money moves today.",
    'سجّل الإلغاء على يوم الفاتورة نفسها، فتصحّح إجماليات ذلك اليوم نفسها. لا تتحرك أي نقود اليوم.',
  ],
  cancelDateUseToday: ['The goods came back today', 'رجعت البضاعة اليوم'],
  cancelDateUseTodayHint: [
    'Record the cancellation today, because the money left the drawer today. The sale stays on its own day.',
    'سجّل الإلغاء اليوم لأن النقود خرجت من الصندوق اليوم. وتبقى الفاتورة على يومها.',
  ],
  cancelDateUseTodayHintPurchase: [
    'Record the cancellation today, because the money came back today. The purchase stays on its own day.',
    'سجّل الإلغاء اليوم لأن النقود عادت إلى الصندوق اليوم. وتبقى الفاتورة على يومها.',
  ],
  cancelDifferentDayIntro: ['This sale was made on a different day:', 'تمت هذه الفاتورة في يوم آخر:'],
  cancelDifferentDayIntroPurchase: [
    'This purchase was entered on a different day:',
    'هذه الفاتورة أُدخلت في يوم آخر:',
  ],
  cancelling: ['Cancelling', 'جارٍ الإلغاء'],
  cancelPurchase: ['Cancel Purchase', 'إلغاء المشترى'],
  cancelPurchaseNote: ['Stock quantities will be reversed.', 'سيتم عكس الكميات المضافة إلى المخزون.'],
  cancelTransaction: ['Cancel Transaction', 'إلغاء العملية'],
  clearReturnSelection: ['Clear', 'إلغاء التحديد'],
  confirmCancel: ['Confirm Cancellation', 'تأكيد الإلغاء'],
  confirmCancelPurchase: ['Cancel this purchase?', 'هل تريد إلغاء هذا المشترى؟'],
  decreaseQuantity: ['Decrease quantity', 'إنقاص الكمية'],
  enterCancellationReason: ['Enter cancellation reason (optional)', 'أدخل سبب الإلغاء (اختياري)'],
  enterReturnReason: ['Enter return reason (optional)', 'أدخل سبب الإرجاع (اختياري)'],
  failedToCancelPurchase: ['Failed to cancel purchase', 'فشل إلغاء الشراء'],
  failedToCancelTransaction: ['Failed to cancel transaction', 'فشل إلغاء العملية'],
  failedToLoadReturnableItems: ['Failed to load returnable items', 'فشل تحميل العناصر القابلة للإرجاع'],
  failedToProcessReturn: ['Failed to process return', 'فشل معالجة الإرجاع'],
  fullyReturned: ['This item has been fully returned', 'تم إرجاع هذا العنصر بالكامل'],
  increaseQuantity: ['Increase quantity', 'زيادة الكمية'],
  nothingSelectedToReturn: [
    'Nothing selected yet — choose what is coming back',
    'لم يتم اختيار أي صنف بعد — حدّد ما تم إرجاعه',
  ],
  original: ['Original', 'الأصلي'],
  processing: ['Processing...', 'جاري المعالجة...'],
  processReturn: ['Process Return', 'تنفيذ الإرجاع'],
  quantityToReturn: ['Quantity to Return', 'الكمية المراد إرجاعها'],
  reason: ['Reason', 'السبب'],
  returnAllAvailableHint: [
    'Return the whole available quantity of this line',
    'إرجاع كامل الكمية المتاحة لهذا الصنف',
  ],
  returnDiscountProrationNote: [
    'The invoice discount is applied proportionally, so the final amount will be slightly lower.',
    'يُطبَّق خصم الفاتورة بالتناسب، لذا سيكون المبلغ النهائي أقل قليلاً.',
  ],
  returnEverything: ['Return Everything', 'إرجاع الكل'],
  returnItems: ['Return Items', 'إرجاع مواد'],
  returnMayBeRecorded: [
    'No answer came, but the return was recorded. Look at what is left before you return more.',
    'لم يصل جواب، لكن الإرجاع سُجّل. راجع ما بقي قبل إرجاع المزيد.',
  ],
  returnSubtotal: ['Return Subtotal', 'إجمالي الإرجاع المبدئي'],
  selectItemsToReturn: ['Select Items to Return', 'اختر العناصر المراد إرجاعها'],
  thisWillRestoreStock: [
    'This will restore the stock for all items in this transaction.',
    'سيعيد ذلك كميات جميع مواد هذه العملية إلى المخزون.',
  ],
  unlinkAndRetryCancel: ['Unlink payment(s) and cancel', 'فك ربط الدفعات ثم الإلغاء'],
  unlinkPaymentFailed: ['Failed to unlink payment', 'تعذّر فك ربط الدفعة'],
});
