import { defineTexts } from '../i18n/texts.ts';

export const uiTexts = defineTexts({
  asTable: ['Show as table', 'عرض كجدول'],
  clear: ['Clear', 'مسح'],
  datePattern: ['dd/mm/yyyy', 'يوم/شهر/سنة'],
  dateAfterMidnight: ['Until the shop closes, today is still {day}.', 'اليوم ما زال {day} حتى يغلق المحل.'],
  dateInFuture: ['The date can’t be in the future.', 'لا يمكن أن يكون التاريخ في المستقبل.'],
  dateUnreadable: ['This date can’t be used. Example: {day}', 'هذا التاريخ غير مقبول. مثال: {day}'],
  day: ['Day', 'اليوم'],
  enterFullscreen: ['Full screen', 'ملء الشاشة'],
  entryCurrency: ['Currency of the amount', 'عملة المبلغ'],
  exitFullscreen: ['Leave full screen', 'الخروج من ملء الشاشة'],
  importOverlayDontClose: [
    "Please don't close the app or leave this page until it finishes.",
    'يرجى عدم إغلاق التطبيق أو مغادرة الصفحة حتى ينتهي.',
  ],
  importOverlayElapsed: ['Elapsed', 'مضى'],
  next: ['Next', 'التالي'],
  noResults: ['No results', 'لا توجد نتائج'],
  pages: ['Pages', 'الصفحات'],
  period: ['Period', 'الفترة'],
  pickDate: ['Pick a date', 'اختيار التاريخ'],
  previous: ['Previous', 'السابق'],
  showPassword: ['Show password', 'إظهار كلمة المرور'],
});
