import { type HelpArticle } from '../article.ts';

const onProduct = {
  category: 'stock',
  permission: 'PAGE_PRODUCTS',
  route: '/products',
  highlight: 'product-actions',
  pages: ['/products'],
} as const;

export const stockArticles: readonly HelpArticle[] = [
  {
    ...onProduct,
    id: 'adjust-stock',
    order: 90,
    keywords: 'الكميه غير يلي عالرف زايده ناقصه صحح فرق shelf wrong differs correct more less',
    ar: {
      q: 'كيف أصحح كمية مادة لا تطابق ما على الرف؟',
      steps: [
        'افتح «المواد»، ثم «إجراءات أخرى» في سطر المادة، واختر «تسوية المخزون».',
        'اختر السبب، مثل نقص أو فائض.',
        'اكتب الفرق في «تغيير الكمية»: موجب للزيادة، وسالب للنقص.',
        'اضغط «تطبيق التسوية».',
      ],
      tip: 'لتصحيح مواد كثيرة معاً استخدم «الجرد».',
    },
    en: {
      q: 'How do I correct a quantity that differs from the shelf?',
      steps: [
        'Open “Products”, then “More actions” in the product’s row, and choose “Adjust Stock”.',
        'Choose the reason, such as a shortage or a surplus.',
        'Enter the difference in “Quantity Change”: positive to add, negative to remove.',
        'Press “Apply Adjustment”.',
      ],
      tip: 'To correct many products at once, use “Stocktake”.',
    },
  },
  {
    ...onProduct,
    id: 'record-spoilage',
    order: 91,
    keywords: 'انكسرت كسر مكسور فسد خرب منتهيه صلاحيه شيلها رمي broken expired spoiled rotten throw waste',
    ar: {
      q: 'كيف أسجل بضاعة تالفة أو منتهية الصلاحية؟',
      steps: [
        'افتح «المواد»، ثم «إجراءات أخرى» في سطر المادة، واختر «تسجيل تالف».',
        'اكتب «الكمية التالفة» والسبب.',
        'اضغط «تسجيل تالف» وأكّد. تُشطب من المخزون وتُحسب تكلفتها خسارة، ولا يتغير الصندوق.',
      ],
    },
    en: {
      q: 'How do I write off damaged or expired goods?',
      steps: [
        'Open “Products”, then “More actions” in the product’s row, and choose “Record Spoilage”.',
        'Enter the “Damaged Quantity” and the reason.',
        'Press “Record Spoilage” and confirm. It leaves your stock and its cost counts as a loss; the cash doesn’t change.',
      ],
    },
  },
  {
    id: 'stocktake',
    category: 'stock',
    order: 92,
    permission: 'PAGE_STOCK_RECONCILIATION',
    feature: 'batchStocktake',
    route: '/stock-reconciliation',
    pages: ['/stock-reconciliation'],
    keywords: 'عد المحل كامل اخر السنه شهر عد البضاعه counting year end month whole',
    ar: {
      q: 'كيف أجرد المحل؟',
      steps: [
        'افتح «الجرد» واضغط «بدء الجرد».',
        'عُدّ كل مادة واكتب ما وجدته في «الكمية الفعلية». يمكنك طباعة ورقة الجرد لتعدّ بها بين الرفوف.',
        'راجع الفروقات، ثم اضغط «اعتماد الجرد» وأكّد. تتصحح الكميات كلها.',
      ],
      tip: 'يمكنك البيع أثناء الجرد، فالبرنامج يحسب ما بيع. وإن توقفت تجد جلستك عندما تعود.',
    },
    en: {
      q: 'How do I do a stocktake?',
      steps: [
        'Open “Stocktake” and press “Start Stocktake”.',
        'Count each product and enter what you found in “Actual Qty”. A printed count sheet helps between the shelves.',
        'Check the differences, then press “Approve Stocktake” and confirm. All quantities are corrected.',
      ],
      tip: 'You can go on selling meanwhile: what is sold is taken into account. If you stop, your count waits for you.',
    },
  },
  {
    id: 'low-stock',
    category: 'stock',
    order: 93,
    permission: 'PAGE_DASHBOARD',
    route: '/dashboard',
    pages: ['/dashboard'],
    keywords: 'محل خلص خلصت قرب يخلص ناقص نواقص اطلب low running out empty reorder order missing',
    ar: {
      q: 'كيف أعرف المواد التي أوشكت أن تنفد؟',
      steps: [
        'على لوحة التحكم انظر «تنبيهات المخزون»: فيها المواد التي تحتاج إلى تزويد.',
        'يظهر أهمها أيضاً عند الضغط على الجرس في الشريط العلوي.',
        'وفي «المواد» افتح «المرشحات»، واختر من «حالة المخزون» ما نفد أو انخفض.',
      ],
    },
    en: {
      q: 'How do I see which products are running low?',
      steps: [
        'On the dashboard, “Stock Alerts” lists the products that need restocking.',
        'The bell in the top bar shows the most urgent ones.',
        'In “Products”, open “Filters” and choose in “Stock Status” what is low or out.',
      ],
    },
  },
  {
    ...onProduct,
    id: 'product-history',
    order: 94,
    keywords: 'وين راحت حركه ماده مين غير سرقه where went movements who changed missing',
    ar: {
      q: 'كيف أعرف أين ذهبت كمية مادة؟',
      steps: [
        'افتح «المواد»، ثم «إجراءات أخرى» في سطر المادة، واختر «عرض الحركة».',
        'ترى كل تسوية على المخزون، وسببها وتاريخها.',
        'للمبيعات والمشتريات أيضاً افتح «حركة المادة» من مجموعة «التقارير والمحاسبة».',
      ],
    },
    en: {
      q: 'How do I find out where a product’s stock went?',
      steps: [
        'Open “Products”, then “More actions” in the product’s row, and choose “View History”.',
        'You see every adjustment of the stock with its reason and date.',
        'For sales and purchases as well, open “Item Ledger” in the group “Reports & Accounting”.',
      ],
    },
  },
];
