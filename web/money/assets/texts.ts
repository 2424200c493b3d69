import { defineTexts } from '../../core/i18n/texts.ts';

export const assetTexts = defineTexts({
  errorDisposingFixedAsset: [
    'Could not dispose of the asset. Please try again.',
    'تعذّر استبعاد الأصل. حاول مجدداً.',
  ],
  errorLoadingData: ['Failed to load data.', 'تعذّر تحميل البيانات.'],
  errorLoadingFixedAssetDetail: [
    'Could not load the asset details. Please try again.',
    'تعذّر تحميل تفاصيل الأصل. حاول مجدداً.',
  ],
  errorRunningDepreciation: [
    'Could not run depreciation. Please try again.',
    'تعذّر احتساب الإهلاك. حاول مجدداً.',
  ],
  errorSavingFixedAsset: [
    'Could not save the fixed asset. Please try again.',
    'تعذّر حفظ الأصل الثابت. حاول مجدداً.',
  ],
  fixedAssetAccumulatedDepreciation: ['Accumulated Depreciation', 'مجمع الإهلاك'],
  fixedAssetAddNew: ['Add Fixed Asset', 'إضافة أصل ثابت'],
  fixedAssetCategory: ['Category', 'النوع'],
  fixedAssetCategoryOther: ['Other', 'غير ذلك'],
  fixedAssetCategoryOtherPlaceholder: ['Type a category', 'اكتب النوع'],
  fixedAssetConfirmDisposal: ['Confirm Disposal', 'تأكيد الاستبعاد'],
  fixedAssetDepreciationSchedule: ['Depreciation Schedule', 'جدول الإهلاك'],
  fixedAssetDisposalDate: ['Disposal Date', 'تاريخ الاستبعاد'],
  fixedAssetDisposalPreviewNote: [
    'Estimated from the current net book value. The final figure is recalculated when the entry is posted.',
    'تقدير من القيمة الدفترية الحالية. يُعاد حساب الرقم النهائي عند ترحيل القيد.',
  ],
  fixedAssetDisposalProceeds: ['Disposal Proceeds', 'ثمن البيع'],
  fixedAssetDisposalProceedsHint: [
    'How much cash you received for it — sold, scrapped for parts, etc. Leave as 0 if you got nothing for it.',
    'كم قبضت نقداً مقابله، بيعاً أو قطعاً. اتركه 0 إن لم تقبض شيئاً.',
  ],
  fixedAssetDisposalWarning: [
    'This posts a journal entry immediately and cannot be undone.',
    'يُرحَّل القيد فوراً ولا يمكن التراجع عنه.',
  ],
  fixedAssetDispose: ['Dispose', 'استبعاد'],
  fixedAssetDisposed: ['Asset disposed', 'استُبعد الأصل'],
  fixedAssetGainOnDisposal: ['Gain on Disposal', 'ربح الاستبعاد'],
  fixedAssetLossOnDisposal: ['Loss on Disposal', 'خسارة الاستبعاد'],
  fixedAssetName: ['Asset Name', 'اسم الأصل'],
  fixedAssetNamePlaceholder: ['e.g. Delivery Van', 'مثال: سيارة توصيل'],
  fixedAssetNetBookValue: ['Net Book Value', 'القيمة الدفترية'],
  fixedAssetNoAssets: ['No fixed assets registered yet.', 'لا أصول ثابتة مسجّلة بعد.'],
  fixedAssetNoDepreciationYet: [
    'No depreciation has been posted for this asset yet.',
    'لم يُرحَّل أي إهلاك لهذا الأصل بعد.',
  ],
  fixedAssetOpeningBalance: ['Already owned (opening balance)', 'مملوك سابقاً (رصيد افتتاحي)'],
  fixedAssetOpeningBalanceHint: [
    'No cash was paid just now — this asset was already yours. Its value is added to the books without reducing your safe balance.',
    'لم يُدفع نقد الآن، فالأصل ملكك من قبل. تُضاف قيمته إلى الدفاتر دون أن ينقص رصيد الصندوق.',
  ],
  fixedAssetPurchaseCost: ['Purchase Cost', 'تكلفة الشراء'],
  fixedAssetPurchaseDate: ['Purchase Date', 'تاريخ الشراء'],
  fixedAssetResidualTooHigh: ['Not more than the asset cost', 'لا تتجاوز تكلفة الأصل'],
  fixedAssetResidualValue: ['Residual Value', 'القيمة المتبقية'],
  fixedAssetResidualValueHint: [
    'What you expect to still get for it (resale/scrap) at the end of its useful life. Leave as 0 if none.',
    'ما تتوقع أن تحصل عليه مقابله في نهاية عمره. اتركه 0 إن لم يكن له ثمن.',
  ],
  fixedAssetRunDepreciation: ['Run Depreciation', 'احتساب الإهلاك'],
  fixedAssetRunDepreciationAsOf: ['Run depreciation as of', 'احتساب الإهلاك حتى تاريخ'],
  fixedAssetRunDepreciationSummary: [
    '{count|asset|assets} charged, {total} posted',
    'الأصول المحتسبة: {count}، المبلغ المرحّل: {total}',
  ],
  fixedAssetStatusActive: ['Active', 'نشط'],
  fixedAssetStatusDisposed: ['Disposed', 'مستبعد'],
  fixedAssetUsefulLife: ['Useful Life (months)', 'العمر الإنتاجي (أشهر)'],
  fixedAssetUsefulLifeHint: [
    "How many months you expect to use it before it's fully depreciated.",
    'كم شهراً تتوقع استعماله قبل أن يُهلك كاملاً.',
  ],
  fixedAssetWholeMonths: ['Enter whole months, 1 or more', 'أدخل أشهراً كاملة، 1 أو أكثر'],
  fixedAssetsTotalValue: ['Total Fixed Assets Value', 'إجمالي قيمة الأصول الثابتة'],
  month: ['Month', 'الشهر'],
});
