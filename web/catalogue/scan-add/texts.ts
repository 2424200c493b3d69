import { defineTexts } from '../../core/i18n/texts.ts';
import { catalogueTexts } from '../texts.ts';

export const scanAddTexts = defineTexts({
  ...catalogueTexts,
  onboardFinish: ['Done, start selling', 'انتهيت، لنبدأ البيع'],
  onboardMadeToOrderHint: [
    'Leave it empty for what you make to order: it never runs out.',
    'اتركها فارغة لما تحضّره عند الطلب، فهو لا ينفد.',
  ],
  onboardNextItem: [
    'Item {{n}}: scan its barcode or type its name',
    'المادة {{n}}: امسح باركودها أو اكتب اسمها',
  ],
  onboardProductsText: [
    "Scan an item's barcode or type its name, fill in its prices and quantity, then save. When you are done, click «Done, start selling».",
    'امسح باركود المادة أو اكتب اسمها، أدخل أسعارها وكميتها ثم احفظ. وعندما تنتهي اضغط «انتهيت، لنبدأ البيع».',
  ],
  onboardProductsTitle: ['Add your products', 'أضف موادك'],
  onboardStep2of2: ['Step 2 of 2', 'الخطوة 2 من 2'],
  scanAddBarcodeOptional: ['Scan or type a barcode (optional)', 'امسح باركوداً أو اكتبه (اختياري)'],
  scanAddContinuousHint: [
    'Scan an item, fill in its name and prices, then save. The window then waits for the next item.',
    'امسح مادة، أدخل اسمها وأسعارها ثم احفظ. بعدها تنتظر النافذة المادة التالية.',
  ],
  scanAddFinish: ['Finish', 'إنهاء'],
  scanAddKeptInBase: [
    'Kept in {{base}} at today’s rate. For prices that follow {{entry}}, choose it as the pricing currency: «More details», then «Advanced options».',
    'يُحفظ بعملة {{base}} بسعر اليوم. ليتبع السعر صرف {{entry}} اخترها عملةً للتسعير: «تفاصيل أكثر» ثم «خيارات متقدمة».',
  ],
  scanAddMoreDetails: ['More details', 'تفاصيل أكثر'],
  scanAddNextItem: ['Item {{n}}: scan its barcode', 'المادة {{n}}: امسح باركودها'],
  scanAddOpenExisting: ['Open it', 'فتح المادة'],
  onboardQtyHint: ['Only what is on hand can be sold.', 'لا يُباع إلا ما له كمية موجودة.'],
  scanAddQtyOnHand: ['Quantity on hand', 'الكمية الموجودة'],
  scanAddSaved: ['Saved: {{name}}', 'حُفظت: {{name}}'],
  scanAddSavedCount: ['{{n}} added', 'المواد المضافة: {{n}}'],
  scanAddSaveNext: ['Save and next', 'حفظ ثم التالية'],
  scanAddTitle: ['Quick add', 'إضافة سريعة'],
  scanAddTitleContinuous: ['Add by scanning', 'إضافة بالمسح'],
  scanAddUnit: ['Unit', 'الوحدة'],
  scanAddWaiting: ['Scan the item barcode…', 'امسح باركود المادة…'],
  scanAddWaitingNext: ['Scan the next item…', 'امسح المادة التالية…'],
});
