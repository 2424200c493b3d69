import { type HelpArticle } from '../article.ts';

export const purchaseArticles: readonly HelpArticle[] = [
  {
    id: 'new-purchase',
    category: 'purchases',
    order: 50,
    permission: 'PAGE_PURCHASES',
    feature: 'suppliers',
    route: '/purchases',
    highlight: 'new-purchase',
    pages: ['/purchases'],
    keywords: 'بضاعه وصلت استلام تاجر جبت جملة restock delivery arrived goods received order',
    ar: {
      q: 'كيف أسجل بضاعة اشتريتها؟',
      steps: [
        'افتح «المشتريات» واضغط «مشترى جديد».',
        'اختر «المورد». إن اشتريت نقداً من السوق يمكنك تركه فارغاً.',
        'امسح المواد أو اخترها، واكتب الكمية والتكلفة. يمكنك تغيير سعر البيع في السطر نفسه.',
        'اضغط «إنشاء مشترى»، وراجع المبلغ ثم أكّد. تزيد الكميات في المخزون فوراً.',
      ],
      tip: 'إن لم تدفع المبلغ كله، فاكتب ما دفعته في «المبلغ المدفوع الآن»، ويُضاف الباقي إلى رصيد المورد.',
    },
    en: {
      q: 'How do I record goods that I bought?',
      steps: [
        'Open “Purchases” and press “New Purchase”.',
        'Choose the “Supplier”. If you paid cash at the market, you can leave it empty.',
        'Scan or choose the products, and enter quantity and cost. The selling price can be changed in the same line.',
        'Press “Create Purchase”, check the amount and confirm. Your stock grows at once.',
      ],
      tip: 'If you don’t pay everything now, enter what you paid in “Amount Paid Now”; the rest is added to the supplier’s balance.',
    },
  },
  {
    id: 'add-supplier',
    category: 'purchases',
    order: 51,
    permission: 'PAGE_SUPPLIERS',
    feature: 'suppliers',
    route: '/suppliers',
    highlight: 'add-supplier',
    pages: ['/suppliers'],
    keywords: 'شركه موزع مندوب company distributor merchant',
    ar: {
      q: 'كيف أضيف مورداً؟',
      steps: [
        'افتح «الموردون» واضغط «إضافة مورد».',
        'اكتب اسمه ورقم هاتفه.',
        'إن كان له عليك مبلغ من قبل، فاكتبه في «الرصيد الافتتاحي»، ثم احفظ.',
      ],
    },
    en: {
      q: 'How do I add a supplier?',
      steps: [
        'Open “Suppliers” and press “Add Supplier”.',
        'Enter the name and the phone number.',
        'If you already owe them something, enter it in “Opening Balance”, then save.',
      ],
    },
  },
  {
    id: 'pay-supplier',
    category: 'purchases',
    order: 52,
    permission: 'PAGE_SUPPLIERS',
    feature: 'supplierLedger',
    route: '/suppliers',
    pages: ['/suppliers', '/purchases'],
    keywords: 'علينا ديني الو معي حساب التاجر owe debt balance settle',
    ar: {
      q: 'كيف أدفع للمورد ما له عليّ؟',
      steps: [
        'افتح «الموردون» واضغط المبلغ في خانة «الرصيد» عند المورد.',
        'اختر «دفعة عامة»، أو اختر فاتورة بعينها من «الفواتير غير المدفوعة».',
        'اكتب ما دفعته في «المبلغ المدفوع الآن» وأكّد. يُخصم المبلغ من الصندوق ومن رصيد المورد.',
      ],
      tip: 'لا بد أن تكون الوردية مفتوحة لأن المال يخرج من الصندوق.',
    },
    en: {
      q: 'How do I pay a supplier what I owe?',
      steps: [
        'Open “Suppliers” and press the amount under “Balance” in the supplier’s row.',
        'Choose “General Payment”, or a certain invoice among the “Unpaid Invoices”.',
        'Enter what you pay in “Amount Paid Now” and confirm. It leaves the cash box and the supplier’s balance.',
      ],
      tip: 'A shift must be open, because the money leaves the cash box.',
    },
  },
  {
    id: 'expiry-dates',
    category: 'purchases',
    order: 53,
    permission: 'PAGE_PURCHASES',
    feature: 'suppliers',
    route: '/purchases',
    highlight: 'new-purchase',
    keywords: 'انتهاء تنتهي مده صلاحيه expiry expires date batch alert',
    ar: {
      q: 'كيف أتابع تاريخ صلاحية البضاعة؟',
      steps: [
        'عند تسجيل «مشترى جديد» اكتب «تاريخ الصلاحية» في سطر المادة.',
        'عندما يقترب التاريخ ينبهك الجرس في الشريط العلوي، وتظهر المادة في «تنبيهات الصلاحية» على لوحة التحكم.',
        'في شاشة «المواد» يظهر أقرب تاريخ صلاحية لكل مادة.',
      ],
    },
    en: {
      q: 'How do I keep track of expiry dates?',
      steps: [
        'When you record a “New Purchase”, enter the “Expiry Date” in the product’s line.',
        'As the date comes near, the bell in the top bar tells you, and the product is listed in “Expiry Alerts” on the dashboard.',
        'The “Products” screen shows the nearest date of each product.',
      ],
    },
  },
];
