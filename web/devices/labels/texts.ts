import { defineTexts } from '../../core/i18n/texts.ts';

export const labelTexts = defineTexts({
  customSize: ['Custom', 'مخصص'],
  height: ['Height', 'الارتفاع'],
  labelDefaultPrinter: ['Default printer', 'الطابعة الافتراضية'],
  labelGap: ['Gap between labels', 'الفراغ بين الملصقات'],
  labelGapHint: [
    'Only needed if labels drift further off with each one printed. Set it to the gap between labels (usually 2–3mm).',
    'يلزم فقط إذا ازداد انزياح الطباعة مع كل ملصق. اضبطه على الفراغ بين الملصقات (عادةً 2–3 مم).',
  ],
  labelOutput: ['Print to', 'الطباعة على'],
  labelOutputA4: ['A4 sheet', 'ورقة A4'],
  labelOutputLabelPrinter: ['Label printer', 'طابعة ملصقات'],
  labelOutputRoll: ['Receipt roll', 'رول الإيصالات'],
  labelPerSheet: ['per sheet', 'في الورقة'],
  labelPreviewAndPrint: ['Preview & Print', 'معاينة وطباعة'],
  labelPrinterDevice: ['Printer', 'الطابعة'],
  labelRollWidth: ['Roll width', 'عرض الرول'],
  labelSheets: ['{count|sheet|sheets}', '{count|ورقة واحدة|ورقتان|أوراق|ورقة}'],
  labelSize: ['Label Size', 'قياس الملصق'],
  labelsNotPrinted: [
    'The labels were not printed. Check that the printer is on and connected.',
    'لم تُطبع الملصقات. تأكد أن الطابعة تعمل ومتصلة.',
  ],
  preview: ['Preview', 'معاينة'],
  printBarcodesModalTitle: ['Print Product Barcodes', 'طباعة باركود المواد'],
  printLabels: ['Print Labels', 'طباعة الملصقات'],
  totalLabels: ['Total Labels', 'عدد الملصقات'],
  width: ['Width', 'العرض'],
});
