/*
 * Supplies the English and Arabic wording for opening and closing a cash-drawer shift, from the
 * counting hints to the success and failure messages.
 */
import { defineTexts } from '../core/i18n/texts.ts';

/**
 * Each entry is a pair with English first and Arabic second; swapping the two would put the
 * wording in the wrong language's slot. Change both halves together, since allCurrenciesCounted,
 * for one, gives the same counting rule in each: a single total, with other currencies converted
 * at today's rate.
 */
export const shiftTexts = defineTexts({
  actualCash: ['Closing Cash Balance', 'رصيد الصندوق الختامي'],
  allCurrenciesCounted: [
    'All the cash in one amount: add other currencies at today’s rate.',
    'كل النقد بمبلغ واحد: أضف إليه العملات الأخرى بسعر صرف اليوم.',
  ],
  closeShiftHint: [
    'Count the cash in your drawer at the end of the shift to record the closing balance.',
    'عُدّ النقد في الصندوق عند نهاية الوردية لتسجيل الرصيد الختامي.',
  ],
  difference: ['Difference', 'الفرق'],
  expectedCash: ['Expected Closing Balance', 'الرصيد الختامي المتوقع'],
  openShiftHint: [
    'Count the cash in your drawer and enter the opening balance.',
    'عُدّ النقد في الصندوق وأدخل الرصيد الافتتاحي.',
  ],
  shiftClosedSuccess: ['Shift closed successfully.', 'أُغلقت الوردية بنجاح.'],
  shiftCloseFailed: ['Failed to close shift.', 'تعذّر إغلاق الوردية.'],
  shiftOpenedSuccess: ['Shift Opened', 'فُتحت الوردية'],
  shiftOpenFailed: ['Failed to open shift.', 'تعذّر فتح الوردية.'],
  startingCash: ['Opening Cash Balance', 'رصيد الصندوق الافتتاحي'],
});
