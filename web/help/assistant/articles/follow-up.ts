import { type HelpArticle } from '../article.ts';

export const followUpArticles: readonly HelpArticle[] = [
  {
    id: 'find-sale',
    category: 'followUp',
    order: 80,
    permission: 'PAGE_TRANSACTIONS',
    route: '/transactions',
    pages: ['/transactions'],
    keywords: `
      بلاقي لاقي دور ادور مبارح امس قديمه سابقه سجل بحث اسبوع الماضي old yesterday earlier past
      search history look last week مفتش الشهر شهر فواتير اعرض تاريخ inspector invoices month date
      receipt monday tuesday wednesday thursday friday saturday sunday day الاحد الاثنين التلاتا
      الاربعا الخميس الجمعه السبت bill bills months january`,
    ar: {
      q: 'كيف أجد فاتورة سابقة؟',
      steps: [
        'افتح «سجل المبيعات».',
        'اكتب رقم الفاتورة أو اسم المادة أو الزبون في خانة البحث، أو اختر الفترة.',
        'لترى تفاصيلها اضغط «إجراءات أخرى» في سطرها، ثم «عرض الفاتورة».',
      ],
    },
    en: {
      q: 'How do I find an earlier invoice?',
      steps: [
        'Open “Sales”.',
        'Search by the invoice’s number, a product or a client, or choose a period.',
        'To see it in full, press “More actions” in its row, then “View Invoice”.',
      ],
    },
  },
  {
    id: 'collect-debt',
    category: 'followUp',
    order: 81,
    permission: 'PAGE_CLIENTS',
    feature: 'clientLedger',
    route: '/clients',
    pages: ['/clients', '/payments'],
    keywords: `
      مين عليه لنا حساب قديم دفعلي دفع دفعت يلي قبضت وفا سدد جاب بيدين owes owed who collect
      received balance unpaid paid back brought settled قديش بيطلع دفتري احمد ابو الدفتر much owe
      pays debts debtors list notebook ضل باقي رصيد woman man part debt بيعرف دفتر`,
    ar: {
      q: 'كيف أعرف ديون الزبائن وأسجل دفعة منهم؟',
      steps: [
        'افتح «الزبائن». يظهر ما على كل زبون في خانة «الرصيد».',
        'اضغط المبلغ عند الزبون الذي دفع.',
        'اختر «دفعة عامة»، أو اختر فاتورة بعينها من «الفواتير غير المدفوعة».',
        'اكتب ما قبضته في «المبلغ المدفوع الآن» واضغط «تسجيل الدفعة». ينقص دينه ويزيد الصندوق.',
      ],
    },
    en: {
      q: 'How do I see what clients owe and take a payment?',
      steps: [
        'Open “Clients”. What each one owes stands under “Balance”.',
        'Press the amount of the client who pays.',
        'Choose “General Payment”, or a certain invoice among the “Unpaid Invoices”.',
        'Enter what you received in “Amount Paid Now” and press “Record Payment”. The debt goes down, the cash box goes up.',
      ],
    },
  },
  {
    id: 'add-client',
    category: 'followUp',
    order: 82,
    permission: 'PAGE_CLIENTS',
    route: '/clients',
    highlight: 'add-client',
    pages: ['/clients'],
    keywords: `
      رقم هاتف اسم سجل زبون contact name number register عميل معلومات موبايله زبونه دايم regular
      save بلاقي موبايل تلفون find phone`,
    ar: {
      q: 'كيف أضيف زبوناً؟',
      steps: [
        'افتح «الزبائن» واضغط «إضافة زبون».',
        'اكتب اسمه ورقم هاتفه.',
        'إن كان عليه دين من دفترك القديم، فاكتبه في «الرصيد الافتتاحي»، ثم اضغط «إنشاء».',
      ],
      tip: 'يمكنك إضافته أثناء البيع أيضاً بزر «زبون جديد».',
    },
    en: {
      q: 'How do I add a client?',
      steps: [
        'Open “Clients” and press “Add Client”.',
        'Enter the name and the phone number.',
        'If they already owe you something from your old book, enter it in “Opening Balance”, then press “Create”.',
      ],
      tip: 'During a sale, “New Client” does the same.',
    },
  },
  {
    id: 'client-statement',
    category: 'followUp',
    order: 83,
    permission: 'PAGE_ACCOUNT_STATEMENT',
    feature: 'accountStatement',
    route: '/account-statement',
    pages: ['/account-statement', '/clients'],
    keywords: `
      حساب تفصيلي ارسل ابعت كشف ورقه statement send account movements detailed طالب حسابه اول
      السنه مفصل all invoices proof اخدو اخد مشترياتو everything`,
    ar: {
      q: 'كيف أطبع كشف حساب لزبون؟',
      steps: [
        'افتح «كشف الحساب».',
        'اختر الزبون أو المورد، ثم الفترة. يظهر الكشف فوراً.',
        'راجع الحركات والرصيد، ثم اضغط «طباعة». في نافذة الطباعة يمكنك أن تحفظه ملف PDF لترسله.',
      ],
    },
    en: {
      q: 'How do I print a client’s account statement?',
      steps: [
        'Open “Account Statement”.',
        'Choose the client or supplier, then the period. The statement appears at once.',
        'Check the entries and the balance, then press “Print”. There you can also save it as a PDF to send.',
      ],
    },
  },
  {
    id: 'see-profit',
    category: 'followUp',
    order: 84,
    permission: 'PAGE_REPORTS',
    feature: 'reports',
    route: '/reports',
    pages: ['/reports', '/dashboard'],
    keywords: `
      قديش ربحت ربحنا كسبت طلعلي اليوم شهر هالشهر خساره خسرت مبيعات بعت earn earned today month
      loss losing revenue income sold much ارباحي رابح خسران بيطلعلي شهريا اسبوع making week best
      profitable عيد بالعيد موسم season spend spent صرفت مصروفي`,
    ar: {
      q: 'كيف أعرف كم ربحت؟',
      steps: [
        'ربح اليوم يظهر على لوحة التحكم في «أداء اليوم».',
        'لفترة أخرى افتح «التقارير» واختر الفترة، كأمس أو هذا الشهر.',
        'يظهر صافي الربح بعد تكلفة البضاعة والمصاريف. اضغط على صنف لترى مواده.',
        'لتحفظ التقرير أو ترسله اضغط «تصدير PDF».',
      ],
      tip: 'لا يصح الربح إلا إذا كانت تكلفة المواد صحيحة.',
    },
    en: {
      q: 'How do I see my profit?',
      steps: [
        "Today’s profit is on the dashboard, under “Today's Performance”.",
        'For another period, open “Reports” and choose it, such as yesterday or this month.',
        'It shows the net profit after the cost of goods and your expenses. Press a category to see its products.',
        'To keep or send the report, press “Export PDF”.',
      ],
      tip: 'Profits are only right if the costs of your products are.',
    },
  },
];
