import { defineTexts } from '../core/i18n/texts.ts';

export const printingTexts = defineTexts({
  download: ['Download', 'تنزيل'],
  kitchenPrinterFailedFallback: [
    'Kitchen printer unavailable — showing print dialog instead.',
    'طابعة المطبخ غير متاحة — ستظهر نافذة الطباعة بدلاً منها.',
  ],
  pdfOpensElsewhere: [
    'This browser can’t show the document here. Download it to read, print or share it.',
    'لا يستطيع هذا المتصفح عرض المستند هنا. نزّله لتقرأه أو تطبعه أو تشاركه.',
  ],
  preparingPrint: ['Preparing print…', 'جارٍ تجهيز الطباعة…'],
});
