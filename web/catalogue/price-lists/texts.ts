import { defineTexts } from '../../core/i18n/texts.ts';

export const priceListTexts = defineTexts({
  addPriceList: ['Add Price List', 'إضافة قائمة أسعار'],
  confirmDeletePriceList: [
    'Delete this price list? Clients assigned to it will revert to standard pricing.',
    'هل تريد حذف قائمة الأسعار هذه؟ سيعود زبائنها إلى الأسعار العادية.',
  ],
  default: ['Default', 'افتراضية'],
  defaultPriceListHelp: [
    'The default list applies to clients with no specific tier assigned.',
    'تُطبَّق القائمة الافتراضية على الزبائن الذين لم تُحدَّد لهم قائمة.',
  ],
  deletePriceFailed: ['Failed to delete price.', 'تعذّر حذف السعر.'],
  deletePriceList: ['Delete Price List', 'حذف قائمة الأسعار'],
  deletePriceListFailed: ['Cannot delete this price list.', 'تعذّر حذف قائمة الأسعار هذه.'],
  editPriceList: ['Edit Price List', 'تعديل قائمة الأسعار'],
  loadPriceListsFailed: ['Failed to load price lists.', 'تعذّر تحميل قوائم الأسعار.'],
  loadPricesFailed: ['Failed to load prices.', 'تعذّر تحميل الأسعار.'],
  managePriceLists: ['Manage pricing tiers for clients', 'إدارة فئات الأسعار للزبائن'],
  managePrices: ['Manage Prices', 'إدارة الأسعار'],
  noPriceListsFound: ['No price lists yet', 'لا توجد قوائم أسعار بعد'],
  noPricesConfigured: ['No prices configured for this list yet.', 'لم تُحدَّد أسعار في هذه القائمة بعد.'],
  noPricesFound: ['No price matches your search.', 'لا يوجد سعر يطابق بحثك.'],
  optionalDescription: ['e.g. Mid-tier pricing for wholesalers', 'مثال: أسعار متوسطة لتجار الجملة'],
  packaging: ['Packaging', 'العبوة'],
  priceListNameAr: ['Name (Arabic)', 'الاسم (بالعربية)'],
  priceListNameEn: ['Name (English)', 'الاسم (بالإنكليزية)'],
  savePriceFailed: ['Failed to save price.', 'تعذّر حفظ السعر.'],
  savePriceListFailed: ['Failed to save price list.', 'تعذّر حفظ قائمة الأسعار.'],
  scanAfterSaving: [
    'The last price is still being saved. Scan again in a moment.',
    'ما زال آخر سعر قيد الحفظ. امسح مجدداً بعد لحظة.',
  ],
  selectPackaging: ['Select a packaging', 'اختر العبوة'],
  selectProduct: ['Select a product', 'اختر المادة'],
  setAsDefault: ['Set as default price list', 'اجعلها قائمة الأسعار الافتراضية'],
  systemPriceListProtected: [
    'This is a system-managed price list and cannot be deleted.',
    'قائمة أسعار خاصة بالنظام ولا يمكن حذفها.',
  ],
  typedPriceNotSaved: ['The price that was typed last isn’t saved.', 'لم يُحفظ آخر سعر كتبته.'],
});
