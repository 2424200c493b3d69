import { type TextKey } from '../../core/i18n/core-texts.ts';
import { defineTexts } from '../../core/i18n/texts.ts';
import { catalogueTexts } from '../texts.ts';

export type ProductFormText = TextKey<typeof productFormTexts>;

export const productFormTexts = defineTexts({
  ...catalogueTexts,
  addNewProduct: ['New Product', 'مادة جديدة'],
  apMinutesShort: ['min', 'د'],
  apServiceDuration: ['Takes (minutes)', 'المدة (بالدقائق)'],
  applyMarginHint: ['Set price = cost + % markup', 'اجعل السعر = التكلفة + نسبة ربح'],
  baseUnitBadge: ['Base Unit', 'الوحدة الأساسية'],
  circularDependencyError: [
    'Cannot save: circular dependency detected (this product is already used as a component inside the materials you selected).',
    'تعذّر الحفظ: المادة تدخل أصلاً في تركيب المواد التي اخترتها، فلا يمكن أن تتكوّن منها.',
  ],
  confirmAndSaveAnyway: ['Save anyway', 'الحفظ على أي حال'],
  contains: ['Contains', 'تحتوي'],
  correctOpeningStockHint: [
    'Only available while this product has no sales, purchases, or other stock activity yet. Overwrites the opening quantity and cost directly — no adjustment or discrepancy entry is created.',
    'متاح فقط ما دامت المادة بلا مبيعات أو مشتريات أو أي حركة مخزون. يُعدّل المخزون الافتتاحي والتكلفة مباشرة دون قيد تسوية أو فرق.',
  ],
  costCapitalAlias: ['what you paid for it', 'ما دفعته ثمناً لها'],
  costLockedByStockHint: [
    'Cost cannot be changed directly while stock is on hand. Use the cost adjustment in the products list.',
    'لا يمكن تغيير التكلفة مباشرة ما دام للمادة مخزون. استخدم تعديل التكلفة من قائمة المواد.',
  ],
  currencyLockedByStockHint: [
    'The currency cannot be changed while stock is on hand: its cost is kept in it.',
    'لا يمكن تغيير العملة ما دام للمادة مخزون، فتكلفته محفوظة بها.',
  ],
  defaultForSales: ['Default for sales', 'الافتراضية للبيع'],
  editSalonGood: ['Edit product', 'تعديل المادة'],
  editService: ['Edit service', 'تعديل الخدمة'],
  errorSavingProduct: [
    'The product could not be saved. Please try again.',
    'تعذّر حفظ المادة. يرجى المحاولة مجدداً.',
  ],
  extraUnit: ['Extra Unit', 'وحدة إضافية'],
  fillProductDetails: ['Fill in the product details below', 'أدخل تفاصيل المادة أدناه'],
  generate: ['Generate', 'توليد'],
  marginNeedsCost: [
    'Enter the cost first to work out the price from a margin.',
    'أدخل التكلفة أولاً لحساب السعر من نسبة الربح.',
  ],
  openingStock: ['Opening Stock', 'المخزون الافتتاحي'],
  outlierHighMarkup: ['Far above cost', 'أعلى بكثير من التكلفة'],
  outlierLoss: ['Selling at or below cost', 'البيع بالتكلفة أو أقل'],
  outlierZeroCost: ['Cost not set', 'التكلفة غير محددة'],
  packagingCostEditableHint: [
    'Know this unit’s own cost instead (e.g. the box)? Type it here and the base unit’s cost price will be calculated for you.',
    'هل تعرف تكلفة هذه الوحدة نفسها (العلبة مثلاً)؟ اكتبها هنا فتُحسب تكلفة الوحدة الأساسية تلقائياً.',
  ],
  packagingNamePlaceholder: ['e.g. Piece, Box of 12, Carton', 'مثال: قطعة، علبة 12، كرتونة'],
  pluCode: ['PLU Code', 'رمز الميزان (PLU)'],
  pmAddUnit: ['Add another packaging level (box, carton…)', 'إضافة وحدة أخرى (علبة، كرتونة…)'],
  pmAdvancedOptions: ['Advanced options', 'خيارات متقدمة'],
  pmApply: ['Apply', 'تطبيق'],
  pmAuto: ['auto', 'تلقائي'],
  pmAutoPriceHint: [
    'Follows the base unit price × what this unit contains. Type another price to set it yourself.',
    'يتبع سعر الوحدة الأساسية × ما تحتويه هذه الوحدة. اكتب سعراً آخر لتحدده بنفسك.',
  ],
  pmBasicsTitle: ['Basic details', 'المعلومات الأساسية'],
  pmDescriptionPlaceholder: [
    'Extra notes or specifications about the item',
    'ملاحظات أو مواصفات إضافية عن المادة',
  ],
  pmGenerateNeedsCategory: ['Choose a category first to generate a code', 'اختر الصنف أولاً لتوليد رمز'],
  pmHideOtherLists: ['Hide other prices', 'إخفاء الأسعار الأخرى'],
  pmMargin: ['margin', 'ربح'],
  pmMarginOnCost: ['Profit on cost', 'الربح على التكلفة'],
  pmNamePlaceholder: ['e.g. Natural orange juice 250 ml', 'مثال: عصير برتقال طبيعي 250 مل'],
  pmOpeningQty: ['Quantity on hand', 'الكمية الموجودة'],
  pmShowOtherLists: ['Other prices', 'أسعار أخرى'],
  pmStockTotalHint: [
    'All units counted in the base unit. Leave it 0 if there is no stock yet.',
    'كل الوحدات محسوبة بالوحدة الأساسية. اتركها 0 إن لم يكن لديك مخزون بعد.',
  ],
  pmStockTotalTitle: ['Total opening stock', 'إجمالي المخزون الافتتاحي'],
  pmUnitBarcode: ['Barcode of this unit', 'باركود هذه الوحدة'],
  pmUnitsSubtitle: [
    'Set the cost, selling price and quantity on hand for each unit. If the item is sold in one form only, the base unit is enough.',
    'حدد التكلفة وسعر البيع والكمية الموجودة لكل وحدة. إن كانت المادة تُباع بشكل واحد فالوحدة الأساسية تكفي.',
  ],
  pmUnitsTitle: ['Units and prices', 'الوحدات والأسعار'],
  pricing: ['Pricing', 'التسعير'],
  pricingCurrencyDefault: ['Default currency', 'العملة الافتراضية'],
  pricingCurrencyHint: [
    'Cost and selling price will be saved in this currency and converted to base on each sale using the invoice exchange rate. Use for SKUs whose price is fixed locally (e.g. MTN / Syriatel cards). The price itself will not change when the exchange rate changes — only the converted base-currency total does.',
    'تُحفظ التكلفة وسعر البيع بهذه العملة ويُحوّلان إلى العملة الأساسية عند كل بيع بسعر صرف الفاتورة. استخدمها للمواد ذات السعر المحلي الثابت (مثل بطاقات MTN أو سيريتل). لا يتغير السعر نفسه بتغير سعر الصرف، بل مقابله بالعملة الأساسية فقط.',
  ],
  pricingOutlierSubtitle: [
    'One or more selling prices look off compared to cost. Review below, then save anyway if this is correct.',
    'سعر بيع أو أكثر يبدو غير منطقي مقارنة بالتكلفة. راجعها أدناه، ثم احفظ إن كانت صحيحة.',
  ],
  pricingOutlierTitle: ['Double-check these prices', 'تأكد من هذه الأسعار'],
  productCanBeIngredientToggle: [
    'Can be used as an ingredient in other recipes',
    'يمكن استخدامها مكوّناً في وصفات أخرى',
  ],
  productMakeToStockHint: [
    'For batch-made goods (e.g. croissants): the finished item is sold from its own stock and replenished via Manufacturing Orders, instead of consuming raw materials at each sale.',
    'للمواد التي تُحضَّر مسبقاً بكميات (كالكرواسان): تُباع المادة الجاهزة من مخزونها وتُعوَّض بأوامر التصنيع، ولا تنقص المواد الأولية عند كل بيع.',
  ],
  productMakeToStockToggle: [
    'Pre-produce to stock (do not deduct ingredients at sale)',
    'تُحضَّر مسبقاً للمخزون (لا تنقص المكوّنات عند البيع)',
  ],
  productRecipeAddIngredient: ['Add ingredient', 'إضافة مكوّن'],
  productRecipeAutoCost: ['Auto-calculated cost', 'التكلفة المحسوبة تلقائياً'],
  productRecipeAutoCostHint: [
    'Sum of (quantity × ingredient cost) per base unit — updated as you edit the recipe.',
    'مجموع (الكمية × تكلفة المكوّن) للوحدة الأساسية — يتحدّث مع تعديل الوصفة.',
  ],
  productRecipeAvailableStock: ['In stock', 'المتوفر'],
  productRecipeCostHint: [
    'Cost is rolled up from ingredients at sale time — parent cost price is optional.',
    'تُحسب التكلفة من المكوّنات عند البيع — لا حاجة لإدخال تكلفة المادة نفسها.',
  ],
  productRecipeHint: [
    'This item has no physical stock. Selling it deducts raw materials listed below and calculates cost automatically.',
    'لا مخزون لهذه المادة نفسها. عند بيعها تنقص المواد الأولية المذكورة أدناه وتُحسب التكلفة تلقائياً.',
  ],
  productRecipeIngredient: ['Raw material', 'المادة الأولية'],
  productRecipeIngredients: ['Recipe ingredients', 'مكوّنات الوصفة'],
  productRecipeNoIngredients: [
    'No product may be used in recipes yet. Open one and switch on “Can be used as an ingredient in other recipes”.',
    'لا توجد بعد مادة تصلح مكوّناً. افتح مادة وشغّل «يمكن استخدامها مكوّناً في وصفات أخرى».',
  ],
  productRecipeQuantity: ['Qty per', 'الكمية لكل'],
  productRecipeSelectIngredient: ['Select raw material…', 'اختر مادة أولية…'],
  productRecipeTrackStockOff: [
    'Stock tracking is off for composite products (raw materials are deducted instead).',
    'لا يُتابَع مخزون المواد المركّبة (تنقص المواد الأولية بدلاً منها).',
  ],
  productRecipeYieldHint: [
    'Enter ingredient amounts for a whole batch of this size (e.g. 100 loaves from 10 kg flour). Consumption per sale/production scales automatically.',
    'أدخل كميات المكوّنات لكل ما تنتجه الوصفة في المرة الواحدة (مثلاً 100 رغيف من 10 كغ طحين). يُحسب الاستهلاك عند البيع أو الإنتاج تلقائياً.',
  ],
  productRecipeYieldLabel: ['This recipe yields', 'تنتج هذه الوصفة'],
  productTypeLabel: ['Product type', 'نوع المادة'],
  productTypeStandard: ['Standard product', 'مادة عادية'],
  saveChanges: ['Save Changes', 'حفظ التعديلات'],
  scanOrTypeBarcode: ['Scan or type barcode here...', 'امسح الباركود أو اكتبه هنا...'],
  serviceTooLong: ['From 0 to 600 minutes', 'من 0 إلى 600 دقيقة'],
  trackStockHint: [
    "Turn off for menu items you don't hold as pre-made stock, like a cooked dish. Sells freely regardless of stock on hand.",
    'أوقف المتابعة للمواد التي لا تحتفظ بمخزون جاهز منها كالأطباق المطبوخة، فتُباع بصرف النظر عن المخزون.',
  ],
  trackStockToggle: ['Track stock for this item', 'متابعة مخزون هذه المادة'],
  typePluCode: ['Type the scale PLU code…', 'اكتب رمز الميزان (PLU)…'],
  weighedScaleItemHint: [
    'Sold via a variable-weight scale. The field below holds the PLU code the scale prints/embeds, not a literal barcode — this product is also included in the Scale PLU export.',
    'تُباع بميزان الملصقات. الحقل أدناه لرمز PLU الذي يطبعه الميزان لا لباركود عادي — وتُضمّ المادة إلى تصدير رموز الميزان.',
  ],
  weighedScaleItemToggle: ['Weighed / Scale Item', 'مادة موزونة بالميزان'],
});
