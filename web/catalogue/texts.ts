import { defineTexts } from '../core/i18n/texts.ts';

/** Texts that the catalogue's screens and dialogs share. */
export const catalogueTexts = defineTexts({
  addSalonGood: ['Add product', 'إضافة مادة'],
  addService: ['Add service', 'إضافة خدمة'],
  barcodeInvalidChars: [
    "A barcode can only contain English letters, numbers, and - _ . — it can't be scanned or printed otherwise.",
    'يُكتب الباركود بأحرف إنكليزية وأرقام والرموز \u2066- _ .\u2069 فقط، وإلا تعذّر مسحه وطباعته.',
  ],
  baseUnit: ['Base Unit', 'الوحدة الأساسية'],
  bulkPriceUpdateTitle: ['Bulk Price Update', 'تحديث الأسعار دفعة واحدة'],
  codeNotGenerated: ['No code could be generated. Please try again.', 'تعذّر توليد رمز. حاول مجدداً.'],
  editProduct: ['Edit Product', 'تعديل المادة'],
  expiryDatePast: ['This date has passed already.', 'هذا التاريخ منتهٍ أصلاً.'],
  generateSku: ['Generate SKU', 'توليد رمز'],
  openingStockExpiryDate: ['Opening Stock Expiry Date', 'تاريخ صلاحية المخزون الافتتاحي'],
  openingStockExpiryDateHint: [
    'Optional — exact expiry for this opening-stock batch',
    'اختياري — تاريخ انتهاء صلاحية هذه الكمية',
  ],
  priceNotStored: [
    '“{name}” is saved, but not all of its prices. Open it again and check them.',
    'حُفظت «{name}» لكن لم تُحفظ كل أسعارها. افتحها مجدداً وتحقق منها.',
  ],
  pricingCurrency: ['Pricing Currency', 'عملة التسعير'],
  productCanBeIngredientHint: [
    'Allows this product — including a sub-recipe like Ketchup — to be selected inside other recipes / BOMs.',
    'يتيح اختيار هذه المادة داخل وصفات أخرى، حتى لو كانت هي نفسها وصفة كالكاتشب.',
  ],
  productTypeRecipe: ['Recipe / BOM', 'وصفة / مادة مركّبة'],
  scanAddExists: ['This barcode belongs to «{name}».', 'هذا الباركود للمادة «{name}».'],
  sugProdScanCamera: ['Scan with the camera', 'المسح بالكاميرا'],
  sugProdScanFocus: ['Scan with the barcode reader', 'المسح بقارئ الباركود'],
});
