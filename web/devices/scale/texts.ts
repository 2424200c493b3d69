import { defineTexts } from '../../core/i18n/texts.ts';

export const scaleTexts = defineTexts({
  scanWhileWeighing: [
    'Not added: finish weighing first, then scan again.',
    'لم تُضف: أكمل الوزن أولاً ثم امسح مجدداً.',
  ],
  weighingConnecting: ['Connecting to scale...', 'جارٍ الاتصال بالميزان...'],
  weighingDialogTitle: ['Weigh Item', 'وزن المادة'],
  weighingMaxAvailable: ['Max available', 'أقصى كمية متاحة'],
  weighingNotConnected: [
    'Scale not connected — enter weight manually',
    'الميزان غير متصل — أدخل الوزن يدوياً',
  ],
  weighingStable: ['Stable', 'مستقر'],
  weighingUnitMismatch: [
    'Scale unit does not match product unit — enter weight manually',
    'وحدة الميزان لا تطابق وحدة المادة — أدخل الوزن يدوياً',
  ],
  weighingUnstable: ['Settling...', 'لم يستقر بعد...'],
  weighingWaiting: ['Waiting for weight...', 'بانتظار الوزن...'],
});
