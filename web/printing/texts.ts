import { defineTexts } from '../core/i18n/texts.ts';

export const printingTexts = defineTexts({
  download: ['Download', 'تنزيل'],
  kitchenPrinterFailedFallback: [
    'Kitchen printer unavailable — showing print dialog instead.',
    'طابعة المطبخ غير متاحة — ستظهر نافذة الطباعة بدلاً منها.',
  ],
  preparingPrint: ['Preparing print…', 'جارٍ تجهيز الطباعة…'],
});
