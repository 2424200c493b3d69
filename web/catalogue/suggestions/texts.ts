import { defineTexts } from '../../core/i18n/texts.ts';

export const suggestionTexts = defineTexts({
  onboardServicesText: [
    "These are the usual services for a salon. Untick what you don't do, rename any of them, type the prices you know, then save. Next we'll add your barbers.",
    'هذه خدمات الصالونات المعتادة. ألغِ تحديد ما لا تقدمه، وعدّل أي اسم، واكتب الأسعار التي تعرفها، ثم احفظ. بعدها نضيف الحلاقين.',
  ],
  onboardServicesTitle: ["Let's set up what your salon offers", 'لنجهّز ما يقدمه صالونك'],
  priceMissing: [
    'It was added, but its price is missing. Add it again to complete it.',
    'أُضيفت لكن ينقصها السعر. أضفها مجدداً لإكمالها.',
  ],
  sugProdAll: ['All', 'الكل'],
  sugProdBarcodePh: ['Scan or type', 'امسح أو اكتب'],
  sugProdClearShown: ['Clear all shown', 'إلغاء تحديد المعروض'],
  sugProdCreate: ['Add {count|product|products}', 'إضافة المواد ({{count}})'],
  sugProdDupBarcode: [
    'Barcode {{code}} is used twice in the list.',
    'الباركود {{code}} مستخدم مرتين في القائمة.',
  ],
  sugProdDupName: ['This name is used twice in the list.', 'هذا الاسم مستخدم مرتين في القائمة.'],
  sugProdFixRows: [
    'Some items need a fix first; they are marked in red.',
    'بعض المواد تحتاج إلى تصحيح أولاً، وهي معلّمة بالأحمر.',
  ],
  sugProdGroupCount: ['{{n}} of {{total}} selected', 'حُدد {{n}} من {{total}}'],
  sugProdHasPack: ['Also bought or sold in a bigger pack', 'تُشترى أو تُباع أيضاً بعبوة أكبر'],
  sugProdNoMatch: ['No item matches your search.', 'لا مادة تطابق بحثك.'],
  sugProdNothingLeft: [
    'All the suggested products are already in your list. New items can be added from «Add Product».',
    'كل المواد المقترحة موجودة في قائمتك. يمكنك إضافة مواد جديدة من «إضافة مادة».',
  ],
  sugProdPackBarcode: ['{{pack}} barcode', 'باركود {{pack}}'],
  sugProdPackCount: ['Units inside ({{unit}})', 'كم فيها ({{unit}})'],
  sugProdPackCountError: [
    'Type how many units the pack holds (2 or more), or turn the pack off.',
    'اكتب كم وحدة في العبوة (2 أو أكثر)، أو أوقف العبوة.',
  ],
  sugProdPackHint: [
    'Leave the pack price empty and it sells at the unit price times the count.',
    'اترك سعر العبوة فارغاً فتُباع بسعر الوحدة مضروباً بالعدد.',
  ],
  sugProdPackName: ['Pack name', 'اسم العبوة'],
  sugProdPackPrice: ['{{pack}} selling price', 'سعر بيع {{pack}}'],
  sugProdSaving: ['Adding {{done}} of {{total}}…', 'جارٍ إضافة {{done}} من {{total}}…'],
  sugProdSearch: ['Search the list…', 'البحث في القائمة…'],
  sugProdSelectShown: ['Select all shown', 'تحديد المعروض'],
  sugProdSkipped: [
    '{count|suggested product is already in your list, so it was left out|suggested products are already in your list, so they were left out}.',
    'مواد مقترحة موجودة في قائمتك فلم تُعرض: {{count}}.',
  ],
  sugProdSoldBy: ['Sold per {{unit}} · add a pack', 'تُباع بال{{unit}} · أضف عبوة'],
  sugProdSomeFailed: [
    'Products added: {{done}}. {{failed}} could not be added; they are still shown with the reason.',
    'المواد المضافة: {{done}}. المواد التي تعذّرت إضافتها: {{failed}}، وهي ما زالت معروضة مع السبب.',
  ],
  sugProdSummary: [
    '{count|product|products} in {cats|category|categories} will be added',
    'المواد التي ستُضاف: {{count}} · أصنافها: {{cats}}',
  ],
  sugProdText: [
    'Common products for your shop type, with their usual pack or carton. Untick what you do not sell, rename any item, and type its price and barcode now or later.',
    'المواد الشائعة في محل كمحلك، مع عبواتها المعتادة. ألغِ تحديد ما لا تبيعه، وعدّل أي اسم، واكتب السعر والباركود الآن أو لاحقاً.',
  ],
  sugProdTitle: ['Suggested products for your shop', 'مواد مقترحة لمحلك'],
  sugProdUnit: ['Sold by', 'وحدة البيع'],
  svcSuggestCreate: ['Add {count|service|services}', 'إضافة الخدمات ({{count}})'],
  svcSuggestNothingLeft: [
    'All the suggested services are already in your list.',
    'كل الخدمات المقترحة موجودة في قائمتك.',
  ],
  svcSuggestPriceHint: [
    'A service without a price can be priced later from its edit button.',
    'يمكنك تسعير أي خدمة لاحقاً من زر التعديل.',
  ],
  svcSuggestSkipped: [
    '{count|suggested service is already in your list and was left out|suggested services are already in your list and were left out}.',
    'خدمات مقترحة موجودة في قائمتك فلم تُعرض: {{count}}.',
  ],
  svcSuggestSomeFailed: ['These services could not be added:', 'تعذّرت إضافة هذه الخدمات:'],
  svcSuggestText: [
    'The services salons usually offer. Untick what you do not offer, rename any line, and type a price now or later.',
    'الخدمات المعتادة في الصالونات. ألغِ تحديد ما لا تقدمه، وعدّل أي اسم، واكتب السعر الآن أو لاحقاً.',
  ],
  svcSuggestTitle: ['Suggested services', 'خدمات مقترحة'],
  toggleAll: ['Select / clear all', 'تحديد الكل / إلغاء التحديد'],
});
