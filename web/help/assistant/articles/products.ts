import { type HelpArticle } from '../article.ts';

const onProducts = { route: '/products', permission: 'PAGE_PRODUCTS', category: 'products' } as const;

export const productArticles: readonly HelpArticle[] = [
  {
    id: 'add-category',
    category: 'products',
    order: 30,
    shopExample: true,
    permission: 'PAGE_CATEGORIES',
    route: '/categories',
    highlight: 'add-category',
    pages: ['/categories'],
    keywords: 'رف رفوف نوع انواع ترتيب section shelf group kind',
    ar: {
      q: 'كيف أضيف صنفاً جديداً؟',
      steps: [
        'افتح «الأصناف» واضغط «إضافة صنف».',
        'اكتب «اسم الصنف»، مثل «مشروبات»، واضغط «إنشاء».',
        'اختر هذا الصنف عند إضافة المواد، فتجدها أسرع وترى في التقارير ربح كل صنف.',
      ],
      tip: 'يمكن للبرنامج أن يقترح أصنافاً جاهزة حسب نوع محلك.',
    },
    en: {
      q: 'How do I add a category?',
      steps: [
        'Open “Categories” and press “Add Category”.',
        'Enter the “Category Name”, such as “Drinks”, and press “Create”.',
        'Choose it when you add products: you find them faster, and reports show the profit of each category.',
      ],
      tip: 'Ready-made categories for your kind of shop can be suggested, too.',
    },
  },
  {
    ...onProducts,
    id: 'add-product',
    order: 31,
    shopExample: true,
    highlight: 'add-product',
    pages: ['/products'],
    keywords: 'غرض بضاعه جديده ماده barcode goods article stock list',
    ar: {
      q: 'كيف أضيف مادة جديدة؟',
      steps: [
        'افتح «المواد» واضغط «إضافة مادة».',
        'اكتب «اسم المادة»، مثل «كولا 330 مل»، واختر الصنف و«الوحدة الأساسية».',
        'امسح الباركود أو اكتبه. إن لم يكن عليها باركود فاضغط «توليد».',
        'اكتب «الكمية الموجودة»، و«التكلفة»، و«سعر البيع»، ثم اضغط «إنشاء».',
      ],
      tip: 'لتحسب السعر من نسبة الربح، اكتب التكلفة ثم اضغط «ربح» فوق خانة السعر.',
    },
    en: {
      q: 'How do I add a product?',
      steps: [
        'Open “Products” and press “Add Product”.',
        'Enter the “Product Name”, such as “Cola 330 ml”, and choose its category and “Base Unit”.',
        'Scan or type the barcode. If the product has none, press “Generate”.',
        'Enter the “Quantity on hand”, the “Cost” and the “Selling Price”, then press “Create”.',
      ],
      tip: 'To get the price from your profit, enter the cost and press “margin” above the price.',
    },
  },
  {
    ...onProducts,
    id: 'scan-products-in',
    order: 32,
    feature: 'barcode',
    highlight: 'scan-add',
    pages: ['/products'],
    keywords: 'قارئ ماسح سكانر كاميرا بسرعه مسح scan scanner reader camera fast',
    ar: {
      q: 'كيف أدخل المواد بقارئ الباركود؟',
      steps: [
        'افتح «المواد» واضغط «إضافة بالمسح».',
        'امسح باركود المادة، ثم اكتب اسمها وسعرها وكميتها.',
        'اضغط «حفظ ثم التالية»، وامسح المادة التي بعدها.',
        'عندما تنتهي اضغط «إنهاء».',
      ],
      tip: 'على الهاتف تعمل الكاميرا بدل القارئ.',
    },
    en: {
      q: 'How do I enter products with the barcode reader?',
      steps: [
        'Open “Products” and press “Add by scanning”.',
        'Scan the product’s barcode, then enter its name, price and quantity.',
        'Press “Save and next” and scan the next one.',
        'When you are done, press “Finish”.',
      ],
      tip: 'On a phone, the camera does what the reader does.',
    },
  },
  {
    ...onProducts,
    id: 'import-products',
    order: 33,
    highlight: 'import-excel',
    pages: ['/products'],
    keywords: 'ملف جدول دفعه واحده قائمه file sheet spreadsheet xlsx bulk list',
    ar: {
      q: 'كيف أستورد المواد من ملف إكسل؟',
      steps: [
        'افتح «المواد» واضغط «تصدير Excel» لتحصل على ملف أعمدته جاهزة. قد تجد الزر تحت «المزيد».',
        'اكتب موادك في الملف، كل مادة في سطر، واحفظه.',
        'اضغط «استيراد Excel» واختر الملف.',
        'بعد الانتهاء يظهر كم مادة أُضيفت، وأي سطر فيه خطأ.',
      ],
    },
    en: {
      q: 'How do I import products from Excel?',
      steps: [
        'Open “Products” and press “Export Excel” to get a file with the right columns. The button may be under “More”.',
        'Enter your products in the file, one in each row, and save it.',
        'Press “Import Excel” and choose the file.',
        'Afterwards you see how many products were added, and which rows have a mistake.',
      ],
    },
  },
  {
    ...onProducts,
    id: 'add-packaging',
    order: 34,
    shopExample: true,
    highlight: 'product-actions',
    pages: ['/products'],
    keywords: 'بالقطعه بالكرتونه بالجمله وحده دزينه فيها حبه unit dozen pack pieces inside',
    ar: {
      q: 'كيف أبيع المادة بالقطعة وبالكرتونة؟',
      steps: [
        'افتح «المواد» واضغط زر «تعديل المادة» في سطر المادة.',
        'اضغط «إضافة وحدة أخرى (علبة، كرتونة…)» وأضف «كرتونة» فيها 24 قطعة.',
        'اكتب سعر الكرتونة، وباركودها إن كان لها باركود خاص، ثم اضغط «حفظ التعديلات».',
        'عند البيع اختر الوحدة في سطر المادة. ينقص المخزون بعدد القطع الصحيح.',
      ],
    },
    en: {
      q: 'How do I sell a product by the piece and by the carton?',
      steps: [
        'Open “Products” and press “Edit Product” in the product’s row.',
        'Press “Add another packaging level (box, carton…)” and add a “Carton” of 24 pieces.',
        'Enter the carton’s price, and its barcode if it has one of its own, then press “Save Changes”.',
        'When you sell, choose the unit in the product’s line. The right number of pieces leaves your stock.',
      ],
    },
  },
  {
    ...onProducts,
    id: 'edit-price',
    order: 35,
    highlight: 'product-actions',
    pages: ['/products'],
    keywords: 'غلي ارخص رخص عدل بدل اسم update rename cheaper dearer',
    ar: {
      q: 'كيف أغيّر سعر مادة؟',
      steps: [
        'افتح «المواد» وابحث عن المادة بالاسم أو الباركود.',
        'اضغط زر «تعديل المادة» في سطرها.',
        'اكتب «سعر البيع» الجديد واضغط «حفظ التعديلات».',
      ],
      tip: 'الفواتير القديمة تبقى بأسعارها.',
    },
    en: {
      q: 'How do I change the price of a product?',
      steps: [
        'Open “Products” and find the product by name or barcode.',
        'Press “Edit Product” in its row.',
        'Enter the new “Selling Price” and press “Save Changes”.',
      ],
      tip: 'Earlier invoices keep their prices.',
    },
  },
  {
    ...onProducts,
    id: 'update-prices',
    order: 36,
    feature: 'bulkPriceUpdate',
    highlight: 'bulk-prices',
    pages: ['/products'],
    keywords: 'كلها ارفع رفع نزل نسبه بالميه عشره مواد جماعي all raise increase percent bulk whole',
    ar: {
      q: 'كيف أرفع الأسعار كلها دفعة واحدة؟',
      steps: [
        'افتح «المواد» واضغط «تحديث الأسعار دفعة واحدة». قد تجد الزر تحت «المزيد».',
        'اختر الصنف، ثم اختر على ماذا يُبنى السعر: التكلفة، أو السعر الحالي.',
        'اكتب النسبة أو المبلغ. تظهر في «معاينة» الأسعار قبل التغيير وبعده.',
        'إن كانت كما تريد فاضغط زر التحديث. لا يمكن التراجع، فراجع قبل الضغط.',
      ],
      tip: 'لتغيير مواد بعينها، حددها في القائمة ثم اضغط «تحديث الأسعار».',
    },
    en: {
      q: 'How do I raise all prices at once?',
      steps: [
        'Open “Products” and press “Bulk Price Update”. The button may be under “More”.',
        'Choose the category, and what the new price is based on: the cost, or the price now.',
        'Enter the percentage or the amount. “Preview” shows prices before and after.',
        'If they are right, press the update button. It can’t be undone, so check first.',
      ],
      tip: 'To change certain products only, tick them in the list and press “Update prices”.',
    },
  },
  {
    id: 'price-lists',
    category: 'products',
    order: 37,
    permission: 'PAGE_PRICE_LISTS',
    route: '/price-lists',
    highlight: 'add-price-list',
    pages: ['/price-lists'],
    keywords: 'جمله مفرق خاص مستوي تاجر wholesale retail special tier level some different',
    ar: {
      q: 'كيف أعطي بعض الزبائن سعر الجملة؟',
      steps: [
        'افتح «قوائم الأسعار» واضغط «إضافة قائمة أسعار»، وسمّها «جملة» مثلاً.',
        'اضغط «إدارة الأسعار» في سطرها، وحدد سعر كل مادة.',
        'افتح «الزبائن»، وعدّل الزبون، واختر القائمة في «قائمة الأسعار».',
        'عندما تختار هذا الزبون في البيع تظهر أسعاره الخاصة.',
      ],
    },
    en: {
      q: 'How do I give some clients wholesale prices?',
      steps: [
        'Open “Price Lists”, press “Add Price List”, and call it “Wholesale”, for example.',
        'Press “Manage Prices” in its row and set the price of each product.',
        'Open “Clients”, edit the client, and choose the list in “Price List”.',
        'When you choose this client in a sale, their own prices apply.',
      ],
    },
  },
  {
    ...onProducts,
    id: 'print-barcodes',
    order: 38,
    feature: 'barcode',
    highlight: 'product-actions',
    pages: ['/products'],
    keywords: 'ملصق ملصقات ليبل لصاقه سعر label labels sticker stickers price tag tags',
    ar: {
      q: 'كيف أطبع ملصقات الباركود؟',
      steps: [
        'افتح «المواد»، ثم «إجراءات أخرى» في سطر المادة، واختر «طباعة الباركود».',
        'اختر الطباعة على ورقة A4 أو طابعة ملصقات، ثم قياس الملصق وعدده.',
        'اضغط «معاينة وطباعة».',
      ],
      tip: 'لطباعة ملصقات بضاعة وصلت للتو، افتح «المشتريات» واختر «طباعة الباركود» للمشترى كله.',
    },
    en: {
      q: 'How do I print barcode labels?',
      steps: [
        'Open “Products”, then “More actions” in the product’s row, and choose “Print Barcodes”.',
        'Choose an A4 sheet or a label printer, then the size and the number of labels.',
        'Press “Preview & Print”.',
      ],
      tip: 'For goods that have just arrived, open “Purchases” and choose “Print Barcodes” for the whole purchase.',
    },
  },
  {
    ...onProducts,
    id: 'remove-product',
    order: 39,
    highlight: 'product-actions',
    keywords: 'شيل ماده قديمه ما عاد بيعها remove hide old discontinued stop selling',
    ar: {
      q: 'كيف أحذف مادة لم أعد أبيعها؟',
      steps: ['افتح «المواد»، ثم «إجراءات أخرى» في سطر المادة.', 'اختر «إزالة من القائمة» وأكّد.'],
      tip: 'إن بقي منها شيء في المخزون، فصحّح كميتها إلى صفر أولاً. الفواتير والتقارير القديمة لا تتغير.',
    },
    en: {
      q: 'How do I delete a product I no longer sell?',
      steps: [
        'Open “Products”, then “More actions” in the product’s row.',
        'Choose “Remove from catalog” and confirm.',
      ],
      tip: 'If there is some left in stock, correct its quantity to zero first. Earlier invoices and reports don’t change.',
    },
  },
];
