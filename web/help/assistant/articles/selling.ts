import { type HelpArticle } from '../article.ts';

const onTill = { route: '/dashboard', highlight: 'sale-form', permission: 'ADD_SALE' } as const;

export const sellingArticles: readonly HelpArticle[] = [
  {
    ...onTill,
    id: 'make-sale',
    category: 'selling',
    order: 10,
    starter: true,
    pages: ['/dashboard', '/transactions'],
    keywords: 'فاتوره جديده زبون كاشير محاسبه checkout customer new invoice ring up cart',
    ar: {
      q: 'كيف أبيع لزبون؟',
      steps: [
        'في «بيع جديد» على لوحة التحكم امسح باركود المادة، أو اخترها من القائمة.',
        'عدّل الكمية إن لزم. ولإضافة مادة أخرى امسحها، أو اضغط «إضافة مادة أخرى».',
        'اضغط «إتمام البيع» أو F9، وراجع المبلغ.',
        'اضغط «تأكيد وإتمام البيع». بعدها يمكنك «طباعة الإيصال» أو بدء «بيع جديد».',
      ],
      tip: 'لا يبدأ البيع قبل «فتح وردية». زرها في الشريط العلوي.',
    },
    en: {
      q: 'How do I make a sale?',
      steps: [
        'In “Create New Sale” on the dashboard, scan the product or choose it from the list.',
        'Change the quantity if needed. For the next product, scan it or press “Add Another Item”.',
        'Press “Create Sale” or F9, and check the amount.',
        'Press “Confirm & Create Sale”. Then you can “Print Receipt” or start a “New Sale”.',
      ],
      tip: 'Selling needs an open shift: press “Open Shift” in the top bar.',
    },
  },
  {
    ...onTill,
    id: 'sell-by-total',
    category: 'selling',
    order: 11,
    pages: ['/dashboard'],
    keywords: 'بمبلغ بقيمه اعطيني الاف بخمسه بعشره بالف مصاري بدو worth amount money total value',
    ar: {
      q: 'كيف أبيع بمبلغ محدد، كأن يطلب الزبون بخمسة آلاف؟',
      steps: [
        'أضف المادة إلى «بيع جديد».',
        'اضغط زر الآلة الحاسبة بجانب إجمالي السطر («الحساب حسب الإجمالي»). على الهاتف تجده في «خيارات السطر».',
        'اكتب المبلغ في «الإجمالي المطلوب».',
        'اضغط «تحديد الكمية» ليحسب البرنامج الكمية التي تساوي المبلغ، أو «تحديد سعر الوحدة» لتبقى الكمية ويتغير السعر.',
      ],
      tip: 'يظهر «تحديد الكمية» للمواد التي تُباع بالكسور، كالكيلو.',
    },
    en: {
      q: 'How do I sell an amount of money’s worth of something?',
      steps: [
        'Add the product to “Create New Sale”.',
        'Press the calculator beside the total of its line (“Calculate by Total”). On a phone, it is in “Line options”.',
        'Enter the amount in “Target Total”.',
        'Press “Set Quantity” to work out how much that buys, or “Set Unit Price” to keep the quantity and change the price.',
      ],
      tip: '“Set Quantity” is there for goods sold in fractions, such as by the kilo.',
    },
  },
  {
    ...onTill,
    id: 'hold-sale',
    category: 'selling',
    order: 12,
    pages: ['/dashboard'],
    keywords:
      'انتظار استنى زبون تاني اجا والاول لسا خلص معلق سله park wait another customer second cart resume',
    ar: {
      q: 'كيف أعلّق البيع لأخدم زبوناً آخر؟',
      steps: [
        'اضغط «بيع جديد» فوق المواد، أو F7. يبقى البيع الأول محفوظاً بكل ما فيه.',
        'بع للزبون الثاني كالعادة.',
        'لتعود إلى الأول اضغط اسمه بين العمليات المفتوحة، أو F8 للعملية التالية.',
      ],
      tip: 'يمكن أن تبقى خمس عمليات مفتوحة معاً.',
    },
    en: {
      q: 'How do I hold a sale and serve another customer?',
      steps: [
        'Press “New sale” above the items, or F7. The first sale is kept with everything in it.',
        'Serve the second customer as usual.',
        'To go back, press the first sale among the open ones, or F8 for the next one.',
      ],
      tip: 'Up to five sales can be open at once.',
    },
  },
  {
    ...onTill,
    id: 'sell-on-credit',
    category: 'selling',
    order: 13,
    keywords: 'دين دفتر بعدين نص المبلغ باقي حساب ما معو يدفع لاحقا later owe partial half unpaid tab',
    ar: {
      q: 'كيف أبيع بالدين أو بدفعة جزئية؟',
      steps: [
        'في «بيع جديد» اختر الزبون، أو أضفه بزر «زبون جديد».',
        'أضف المواد واضغط «إتمام البيع».',
        'اضغط «اضغط للبيع بالدين»، واكتب في «المبلغ المدفوع الآن» ما دفعه الزبون. إن لم يدفع شيئاً فاضغط «الكل دين».',
        'اضغط «تأكيد وإتمام البيع». يُضاف الباقي إلى رصيد الزبون.',
      ],
      tip: 'تجد ما على كل زبون في شاشة «الزبائن».',
    },
    en: {
      q: 'How do I sell on credit or take a part payment?',
      steps: [
        'In “Create New Sale”, choose the client, or add them with “New Client”.',
        'Add the products and press “Create Sale”.',
        'Press “Click to sell on debt” and enter what the client pays in “Amount Paid Now”. If they pay nothing, press “All on debt”.',
        'Press “Confirm & Create Sale”. The rest is added to the client’s balance.',
      ],
      tip: 'The “Clients” screen shows what each client owes.',
    },
  },
  {
    id: 'quick-sale',
    category: 'selling',
    order: 14,
    adminOnly: true,
    route: '/settings',
    highlight: 'quick-sale-setting',
    pages: ['/settings'],
    keywords: 'بطاقات كروت صور لمس شاشه touch cards tiles pictures fast',
    ar: {
      q: 'كيف أفعّل البيع السريع بالبطاقات؟',
      steps: [
        'افتح «الإعدادات»، وستجد «البيع السريع» في قسم «عام».',
        'اختر «بطاقات البيع السريع». تصبح كل مادة بطاقة تضغطها لتضيفها إلى الفاتورة.',
        'لتعود إلى الشكل المعتاد اختر «شاشة البيع العادية فقط».',
      ],
    },
    en: {
      q: 'How do I turn on the quick sale cards?',
      steps: [
        'Open “Settings”; “Quick Sale” is under “General”.',
        'Choose “Quick Sale cards”. Each product becomes a card that you tap to sell it.',
        'To go back to the usual way, choose “Classic sale screen only”.',
      ],
    },
  },
  {
    ...onTill,
    id: 'give-discount',
    category: 'selling',
    order: 15,
    keywords: 'حسم تنزيل خفض راعي بالميه off percent cheaper deal reduce %',
    ar: {
      q: 'كيف أعطي خصماً على الفاتورة؟',
      steps: [
        'أضف المواد واضغط «إتمام البيع».',
        'عند «الخصم» اختر النسبة المئوية أو المبلغ الثابت، واكتب القيمة.',
        'يظهر المبلغ بعد الخصم. اضغط «تأكيد وإتمام البيع».',
      ],
      tip: 'لتخفيض سعر مادة واحدة فقط، غيّر سعرها في سطرها.',
    },
    en: {
      q: 'How do I give a discount?',
      steps: [
        'Add the products and press “Create Sale”.',
        'At “Discount”, choose a percentage or a fixed amount, and enter how much.',
        'The amount after the discount is shown. Press “Confirm & Create Sale”.',
      ],
      tip: 'To lower the price of a single product, change the price in its line.',
    },
  },
  {
    id: 'sell-weighed',
    category: 'selling',
    order: 16,
    permission: 'PAGE_PRODUCTS',
    feature: 'fractionalQuantity',
    route: '/products',
    highlight: 'add-product',
    keywords: 'جبنه خضره خضار لحمه مكسرات فرط cheese vegetables meat nuts',
    ar: {
      q: 'كيف أبيع بالوزن؟',
      steps: [
        'افتح «المواد» واضغط «إضافة مادة»، أو عدّل مادة موجودة.',
        'اختر الكيلوغرام في «الوحدة الأساسية»، واكتب التكلفة وسعر البيع للكيلو الواحد.',
        'افتح «خيارات متقدمة» وفعّل «مادة موزونة بالميزان».',
        'عند البيع يسألك البرنامج عن الوزن، أو يقرؤه من الميزان إن كان موصولاً.',
      ],
    },
    en: {
      q: 'How do I sell by weight?',
      steps: [
        'Open “Products” and press “Add Product”, or edit a product that you have.',
        'Choose the kilogram as its “Base Unit”, and enter the cost and the price of one kilo.',
        'Open “Advanced options” and tick “Weighed / Scale Item”.',
        'When you sell it, you are asked for the weight, or a connected scale gives it.',
      ],
    },
  },
  {
    ...onTill,
    id: 'custom-item',
    category: 'selling',
    order: 17,
    keywords: 'مو موجوده كيس توصيل خدمه بلا باركود مش مسجل unlisted missing bag delivery fee open item',
    ar: {
      q: 'كيف أبيع شيئاً غير مسجل في المواد؟',
      steps: [
        'في «بيع جديد» اضغط F6، أو اختر «مادة حرة» من قائمة المواد.',
        'اكتب اسمها كما تريده على الفاتورة، وسعرها.',
        'أكمل البيع كالعادة. لا يتغير المخزون.',
      ],
    },
    en: {
      q: 'How do I sell something that isn’t in my products?',
      steps: [
        'In “Create New Sale”, press F6, or choose “Custom Item” in the list of products.',
        'Enter its name as it should stand on the invoice, and its price.',
        'Finish the sale as usual. Your stock doesn’t change.',
      ],
    },
  },
  {
    id: 'print-receipt',
    category: 'selling',
    order: 18,
    permission: 'PAGE_TRANSACTIONS',
    route: '/transactions',
    highlight: 'tx-actions',
    pages: ['/transactions'],
    keywords: 'ايصال وصل مره تانيه ورقه pdf invoice again copy reprint paper',
    ar: {
      q: 'كيف أطبع إيصال فاتورة؟',
      steps: [
        'بعد البيع مباشرة اضغط «طباعة الإيصال».',
        'لفاتورة سابقة افتح «سجل المبيعات» وابحث عنها بالرقم أو المادة أو الزبون.',
        'اضغط زر الطابعة في سطرها. ومن «إجراءات أخرى» يمكنك «حفظ PDF» لترسلها إلى الزبون.',
      ],
    },
    en: {
      q: 'How do I print the receipt of a sale?',
      steps: [
        'Right after the sale, press “Print Receipt”.',
        'For an earlier sale, open “Sales” and look for it by number, product or client.',
        'Press the printer in its row. Under “More actions”, “Save as PDF” gives you a file to send to the client.',
      ],
    },
  },
  {
    id: 'make-quotation',
    category: 'selling',
    order: 19,
    permission: 'PAGE_QUOTATIONS',
    feature: 'quotation',
    route: '/quotations',
    pages: ['/quotations'],
    keywords: 'عرض سعر تسعيره بروفورما quote offer estimate proforma',
    ar: {
      q: 'كيف أكتب عرض سعر لزبون؟',
      steps: [
        'افتح «عروض الأسعار» واضغط «عرض سعر جديد».',
        'اختر الزبون أو اكتب اسمه، وأضف المواد بكمياتها وأسعارها.',
        'اضغط «إنشاء عرض السعر»، ثم اطبعه. لا يتغير المخزون ولا الصندوق.',
      ],
    },
    en: {
      q: 'How do I write a quotation for a client?',
      steps: [
        'Open “Quotations” and press “New Quotation”.',
        'Choose the client or type a name, and add the items with their quantities and prices.',
        'Press “Create Quotation”, then print it. Neither stock nor cash changes.',
      ],
    },
  },
  {
    id: 'serve-tables',
    category: 'selling',
    order: 20,
    permission: 'PAGE_TABLE_ORDERS',
    feature: 'tableOrders',
    route: '/table-orders',
    pages: ['/table-orders'],
    keywords: 'طاوله طاولات صاله مطبخ مطعم كافيه table hall kitchen restaurant waiter bill',
    ar: {
      q: 'كيف آخذ طلب طاولة وأغلق حسابها؟',
      steps: [
        'افتح «الطاولات» واضغط الطاولة.',
        'اضغط المواد التي طلبها الزبائن. يبقى الطلب مفتوحاً حتى يدفعوا.',
        'عندما يطلبون الحساب اضغط «إغلاق الحساب»، وسجّل الدفع.',
      ],
    },
    en: {
      q: 'How do I take a table’s order and close its bill?',
      steps: [
        'Open “Tables” and tap the table.',
        'Tap what the guests order. The order stays open until they pay.',
        'When they ask for the bill, press “Close Check” and record the payment.',
      ],
    },
  },
];
