import { type HelpArticle } from '../article.ts';

export const purchaseArticles: readonly HelpArticle[] = [
  {
    id: 'new-purchase',
    category: 'purchases',
    order: 60,
    permission: 'PAGE_PURCHASES',
    feature: 'suppliers',
    route: '/purchases',
    highlight: 'new-purchase',
    pages: ['/purchases'],
    keywords: `
      وصلت جبت جابلي نزلت delivery arrived truck brought شحنه اجتني اجت استلام جبنا restock
      shipment بضاعه تاجر goods ادخل bread البيبسي soap vegetables supplier معمل المندوب put
      wholesaler الموزع enter سجل new boxes اشترينا كراتين bought market كرتونه cartons السوق man
      سياره received الهال stock today طلبيه حقها loaves جمله order للمحل اشتريتها صناديق went
      نزللي water`,
    ar: {
      q: 'كيف أسجل بضاعة اشتريتها؟',
      steps: [
        'افتح «المشتريات» واضغط «مشترى جديد».',
        'اختر «المورد». إن اشتريت نقداً من السوق يمكنك تركه فارغاً.',
        'امسح المواد أو اخترها، واكتب الكمية والتكلفة. يمكنك تغيير سعر البيع في السطر نفسه.',
        'اضغط «إنشاء مشترى»، وراجع المبلغ ثم أكّد. تزيد الكميات في المخزون فوراً.',
      ],
      tip: 'إن لم تدفع المبلغ كله، فاضغط «اضغط للشراء بالدين» واكتب ما دفعته في «المبلغ المدفوع الآن». يُضاف الباقي إلى رصيد المورد.',
    },
    en: {
      q: 'How do I record goods that I bought?',
      steps: [
        'Open “Purchases” and press “New Purchase”.',
        'Choose the “Supplier”. If you paid cash at the market, you can leave it empty.',
        'Scan or choose the products, and enter quantity and cost. The selling price can be changed in the same line.',
        'Press “Create Purchase”, check the amount and confirm. Your stock grows at once.',
      ],
      tip: 'If you don’t pay everything now, press “Click to buy on credit” and enter what you paid in “Amount Paid Now”. The rest is added to the supplier’s balance.',
    },
  },
  {
    id: 'add-supplier',
    category: 'purchases',
    order: 61,
    permission: 'PAGE_SUPPLIERS',
    feature: 'suppliers',
    route: '/suppliers',
    highlight: 'add-supplier',
    pages: ['/suppliers'],
    keywords: `
      شركه موزع مندوب company distributor wholesaler تاجر merchant rep vendor جديد new save حط سجل
      add ضيف بيبسي ورقمو للعصير eggs السكر بضاعه phone number اسمو contact brings اسم buy تجبلي
      details register`,
    ar: {
      q: 'كيف أضيف مورداً؟',
      steps: [
        'افتح «الموردون» واضغط «إضافة مورد».',
        'اكتب اسمه ورقم هاتفه.',
        'إن كان له عليك مبلغ من قبل، فاكتبه في «الرصيد الافتتاحي»، ثم اضغط «إنشاء».',
      ],
    },
    en: {
      q: 'How do I add a supplier?',
      steps: [
        'Open “Suppliers” and press “Add Supplier”.',
        'Enter the name and the phone number.',
        'If you already owe them something, enter it in “Opening Balance”, then press “Create”.',
      ],
    },
  },
  {
    id: 'pay-supplier',
    category: 'purchases',
    order: 62,
    permission: 'PAGE_SUPPLIERS',
    feature: 'supplierLedger',
    route: '/suppliers',
    pages: ['/suppliers', '/purchases'],
    keywords: `
      المندوب شركه company wholesaler للموزع supplier التاجر distributor للمورد للتجار vendor ادفع
      owe settle مصاريه money pay سدد مصرياته debt ديني ياخد البضاعه حقها milk حقو اعطيت balance
      حق جاي اجا صاحب الدخان جز الفاتوره قديش much`,
    ar: {
      q: 'كيف أدفع للمورد ما له عليّ؟',
      steps: [
        'افتح «الموردون» واضغط المبلغ في خانة «الرصيد» عند المورد.',
        'اختر «دفعة عامة»، أو اختر فاتورة بعينها من «الفواتير غير المدفوعة».',
        'اكتب ما دفعته في «المبلغ المدفوع الآن» واضغط «تسجيل الدفعة». يُخصم المبلغ من الصندوق ومن رصيد المورد.',
      ],
      tip: 'لا بد أن تكون الوردية مفتوحة لأن المال يخرج من الصندوق.',
    },
    en: {
      q: 'How do I pay a supplier what I owe?',
      steps: [
        'Open “Suppliers” and press the amount under “Balance” in the supplier’s row.',
        'Choose “General Payment”, or a certain invoice among the “Unpaid Invoices”.',
        'Enter what you pay in “Amount Paid Now” and press “Record Payment”. It leaves the cash drawer and the supplier’s balance.',
      ],
      tip: 'A shift must be open, because the money leaves the cash drawer.',
    },
  },
  {
    id: 'expiry-dates',
    category: 'purchases',
    order: 63,
    permission: 'PAGE_PURCHASES',
    feature: 'suppliers',
    route: '/purchases',
    highlight: 'new-purchase',
    keywords: `
      expiry date تاريخ لبن حليب yogurt مده مدته لبنه milk البضاعه cheese انتها تخلص صلاحيه قرب
      soon مدتها يخرب best expiring ايمت warn قبل before يومين days batch alert اسبوع ينزع near
      goes bad نبهني off month بكتب food`,
    ar: {
      q: 'كيف أتابع تاريخ صلاحية البضاعة؟',
      steps: [
        'عند تسجيل «مشترى جديد» اكتب «تاريخ الصلاحية» في سطر المادة.',
        'عندما يقترب التاريخ تنبهك «التنبيهات» في الشريط العلوي، وتظهر المادة في «تنبيهات الصلاحية» على لوحة التحكم.',
        'في شاشة «المواد» يظهر أقرب تاريخ صلاحية لكل مادة.',
      ],
    },
    en: {
      q: 'How do I keep track of expiry dates?',
      steps: [
        'When you record a “New Purchase”, enter the “Expiry Date” in the product’s line.',
        'As the date comes near, “Notifications” in the top bar tells you, and the product is listed in “Expiry Alerts” on the dashboard.',
        'The “Products” screen shows the nearest date of each product.',
      ],
    },
  },
  {
    id: 'consignment',
    category: 'purchases',
    order: 64,
    permission: 'PAGE_CONSIGNMENT',
    feature: 'consignment',
    route: '/consignment',
    pages: ['/consignment'],
    keywords: `
      sell البيع بيعها لبيعلو ينباع sale sold لبيعو goods غراض بضاعه حاسبو honey pay وبيقبض عموله
      امانه برسم كومسيون behalf commission غيري صاحبها supplier else unsold حاطط وبعدين لحساب له
      return ماني دافع حقها leaves after ورد الباقي belongs رفيقتي حطت اليدوي بيجيب عسل jewelry
      mine ملكي friends paintings cut back owner`,
    ar: {
      q: 'كيف أستلم بضاعة بالأمانة وأحاسب صاحبها؟',
      steps: [
        'افتح «بضاعة الأمانة» واضغط «إرسالية جديدة».',
        'اختر المورد، واكتب عمولتك، وأضف المواد وكمياتها، واضغط «حفظ الإرسالية».',
        'بعها كالعادة.',
        'للحساب اضغط «تسوية» في سطر الإرسالية. يظهر الصافي للمورد بعد عمولتك والمصاريف. اضغط «اعتماد التسوية» فيُضاف إلى رصيده.',
      ],
    },
    en: {
      q: 'How do I take goods on consignment and settle with their owner?',
      steps: [
        'Open “Consignment” and press “New Lot”.',
        'Choose the supplier, enter your commission, add the products with their quantities, and press “Save Lot”.',
        'Sell them as usual.',
        'To settle, press “Settle” in the lot’s row. You see what the supplier gets after your commission and expenses. “Finalize Settlement” adds it to the supplier’s balance.',
      ],
    },
  },
  {
    id: 'purchase-prices',
    category: 'purchases',
    order: 65,
    permission: 'REPORT_PURCHASE_PRICES',
    feature: 'reports',
    route: '/reports/purchase-prices',
    pages: ['/reports/purchase-prices'],
    keywords: `
      تاجر trader supplier price شركه الموردين vendors سعر cheapest اسعار ارخص last compare بكم
      اشتريت اخر sugar السكر oil rice الزيت شرا bought paid الماضيه قارن احسن اغلي best expensive
      pay raised مقارنه جبت مين cost before sells بقديش اخدت gives اي`,
    ar: {
      q: 'كيف أعرف أي مورد أرخص؟',
      steps: [
        'افتح «أسعار الشراء».',
        'اختر الفترة، والصنف إن أردت.',
        'ترى لكل مادة بكم اشتريتها ومن أي مورد.',
      ],
    },
    en: {
      q: 'How do I see which supplier is cheaper?',
      steps: [
        'Open “Purchase prices”.',
        'Choose the period, and a category if you like.',
        'For each product you see what you paid, and to whom.',
      ],
    },
  },
];
