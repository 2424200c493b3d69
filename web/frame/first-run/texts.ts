import { defineTexts } from '../../core/i18n/texts.ts';
import { frameTexts } from '../texts.ts';

export const firstRunTexts = defineTexts({
  confirmRate: ['Confirm Rate', 'تأكيد السعر'],
  confirmRateAnyway: frameTexts.confirmRateAnyway,
  confirmTodaysRate: ["Confirm Today's Rate", 'أكّد سعر اليوم'],
  lastRate: ['Last rate', 'آخر سعر'],
  rateDailyReminder: [
    'Update this rate every morning before you start selling.',
    'حدّث هذا السعر كل صباح قبل بدء البيع.',
  ],
  rateFirstTimeHint: [
    "Enter today's rate to get started. Remember to update it every day for accurate pricing.",
    'أدخل سعر اليوم لتبدأ، وتذكّر تحديثه كل يوم لتبقى الأسعار دقيقة.',
  ],
  rateFirstTimeHintGeneric: [
    "Enter today's exchange rate to get started. Remember to update it every day for accurate pricing.",
    'أدخل سعر صرف اليوم لتبدأ، وتذكّر تحديثه كل يوم لتبقى الأسعار دقيقة.',
  ],
  rateFirstTimeTitle: ['Set Exchange Rate', 'حدّد سعر الصرف'],
  rateImplausibleWarning: frameTexts.rateImplausibleWarning,
  rateInputPlaceholder: ['e.g. 140', 'مثال: 140'],
  rateLostHint: [
    "The shop has no saved exchange rate — the number below is this computer's own copy. Confirm it to save it for the whole shop; until you do, prices and costs of items priced in another currency are not calculated correctly.",
    'ليس للمحل سعر صرف محفوظ، والرقم أدناه نسخة هذا الحاسوب وحده. أكّده ليُحفظ للمحل كله؛ وحتى ذلك الحين لا تُحسب أسعار المواد المسعّرة بعملة أخرى وتكاليفها بشكل صحيح.',
  ],
  rateLostTitle: ['Confirm the Shop Exchange Rate', 'أكّد سعر صرف المحل'],
  rateNotSetTodayHint: [
    "The exchange rate hasn't been set today. Please confirm or update it before proceeding.",
    'لم يُحدَّد سعر الصرف اليوم. أكّده أو حدّثه قبل المتابعة.',
  ],
  skipForNow: ['Skip for now', 'لاحقاً'],
});
