import { defineTexts } from '../../core/i18n/texts.ts';

export const ownerGoodsTexts = defineTexts({
  capitalReduction: ['Deducted from your capital', 'يُخصم من رأس مالك'],
  confirmTakeGoodsTitle: ['Confirm Taking Goods', 'تأكيد سحب البضاعة'],
  countedProducts: ['{n|Product|Products}', '{n|مادة واحدة|مادتان|مواد|مادة}'],
  errorLoadingProducts: [
    'Could not load the product list. Please try again.',
    'تعذّر تحميل قائمة المواد. حاول مجدداً.',
  ],
  errorRecordingOwnerGoodsWithdrawal: [
    'Could not record the goods. Please try again.',
    'تعذّر تسجيل البضاعة. حاول مجدداً.',
  ],
  fixWithdrawalLinesFirst: [
    'Check the highlighted products before continuing.',
    'راجع المواد المميّزة قبل المتابعة.',
  ],
  noCostPrice: ['no cost price', 'بلا سعر تكلفة'],
  ownerGoodsWithdrawalRecorded: ['Goods recorded', 'سُجّلت البضاعة'],
  ownerWithdrawalNeedsCostPrice: [
    'This product has no cost price recorded, so there is no amount to deduct from your capital. Set its cost first (or record a purchase), then take it.',
    'ليس لهذه المادة سعر تكلفة، فلا مبلغ يُخصم من رأس مالك. حدد تكلفتها أولاً (أو سجّل مشترى) ثم خذها.',
  ],
  scanOrSearchProductPlaceholder: [
    'Scan a barcode, or type a name to search',
    'امسح الباركود أو اكتب اسماً للبحث',
  ],
  searchProductPlaceholder: ['Product name…', 'اسم المادة…'],
  takeGoodsAddHint: [
    'Scan or search to add a product. Add as many as you like — enter each quantity, then press Enter to add the next one.',
    'امسح أو ابحث لإضافة مادة. أضف ما تشاء — أدخل كمية كل مادة ثم اضغط Enter لإضافة التالية.',
  ],
  takeGoodsNotALossHint: [
    'This is not a loss and not an expense. The goods are yours, so your capital goes down by their cost — profit is not affected.',
    'هذه ليست خسارة ولا مصروفاً. البضاعة لك، فينقص رأس مالك بقدر تكلفتها — ولا يتأثر الربح.',
  ],
  takeGoodsNotesPlaceholder: ['e.g. groceries for the house', 'مثال: أغراض للمنزل'],
  takeGoodsSubtitle: ['Record stock you took for personal use', 'سجّل البضاعة التي أخذتها لاستعمالك الشخصي'],
  takenBy: ['Taken by', 'أخذها'],
  whoIsTakingTheGoods: ['Who is taking the goods?', 'من يأخذ البضاعة؟'],
  whoIsTakingTheGoodsHint: [
    'This business has more than one partner on record. Pick who is taking them — one person walked out with the goods, so the record names that person rather than splitting them.',
    'لهذا المحل أكثر من شريك. اختر من يأخذ البضاعة — شخص واحد خرج بها، فتُسجَّل باسمه ولا تُقسَّم على الشركاء.',
  ],
});
