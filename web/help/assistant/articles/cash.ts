import { type HelpArticle } from '../article.ts';

export const cashArticles: readonly HelpArticle[] = [
  {
    id: 'open-shift',
    category: 'cash',
    order: 80,
    feature: 'shifts',
    route: '/dashboard',
    highlight: 'shift',
    pages: ['/shifts'],
    keywords: 'افتح فتح صباح ما عم يقبل بيع لازم morning cannot sell begin day',
    ar: {
      q: 'كيف أفتح وردية؟',
      steps: [
        'اضغط «فتح وردية» في الشريط العلوي.',
        'عُدّ النقد في الصندوق واكتبه في «رصيد الصندوق الافتتاحي».',
        'اضغط «فتح وردية». الآن يمكنك البيع والدفع والقبض.',
      ],
      tip: 'على الهاتف تُفتح الوردية من حاسوب المحل.',
    },
    en: {
      q: 'How do I open a shift?',
      steps: [
        'Press “Open Shift” in the top bar.',
        'Count the cash in the drawer and enter it in “Opening Cash Balance”.',
        'Press “Open Shift”. Now you can sell, pay and receive money.',
      ],
      tip: 'For phones, the shift is opened on the shop’s computer.',
    },
  },
  {
    id: 'close-shift',
    category: 'cash',
    order: 81,
    feature: 'shifts',
    route: '/dashboard',
    highlight: 'shift',
    pages: ['/shifts'],
    keywords:
      'صندوق نقص سكر اغلق تسكير اخر النهار يوم عد فرق ناقص end evening close short missing difference',
    ar: {
      q: 'كيف أغلق الوردية آخر اليوم؟',
      steps: [
        'اضغط «إغلاق الوردية» في الشريط العلوي.',
        'عُدّ النقد في الصندوق واكتبه في «رصيد الصندوق الختامي».',
        'اضغط «إغلاق الوردية». يظهر الفرق بين ما عددته وما يجب أن يكون.',
      ],
      tip: 'تجد كل الورديات وفروقاتها في «الورديات».',
    },
    en: {
      q: 'How do I close the shift at the end of the day?',
      steps: [
        'Press “Close Shift” in the top bar.',
        'Count the cash in the drawer and enter it in “Closing Cash Balance”.',
        'Press “Close Shift”. You see the difference between your count and what should be there.',
      ],
      tip: '“Shifts” lists all shifts with their differences.',
    },
  },
  {
    id: 'record-expense',
    category: 'cash',
    order: 82,
    permission: 'PAGE_EXPENSES',
    route: '/expenses',
    highlight: 'new-expense',
    pages: ['/expenses'],
    keywords:
      'pay دفعت موظف ايجار كهربا ماء راتب رواتب بنزين نت rent bill salary electricity wages fuel internet',
    ar: {
      q: 'كيف أسجل مصروفاً كالإيجار أو الكهرباء؟',
      steps: [
        'افتح «المصاريف» واضغط «مصروف جديد». وفي شاشة البيع يكفي أن تضغط F4.',
        'اختر نوع المصروف، واكتب المبلغ وملاحظة إن أردت.',
        'اضغط «تسجيل مصروف» وأكّد. يُخصم المبلغ من الصندوق ومن ربح الفترة.',
      ],
    },
    en: {
      q: 'How do I record an expense, such as rent or electricity?',
      steps: [
        'Open “Expenses” and press “New Expense”. On the sale screen, pressing F4 is enough.',
        'Choose the kind of expense, and enter the amount and a note if you like.',
        'Press “Record Expense” and confirm. The money leaves the cash box and lowers the profit.',
      ],
    },
  },
  {
    id: 'withdraw-cash',
    category: 'cash',
    order: 83,
    adminOnly: true,
    route: '/dashboard',
    highlight: 'quick-actions',
    pages: ['/withdrawals'],
    keywords: 'اخدت مصاري لبيتي للبيت لنفسي شخصي من الدرج home myself personal took take owner',
    ar: {
      q: 'كيف أسجل مالاً سحبته لنفسي؟',
      steps: [
        'اضغط «إجراءات سريعة» في الشريط العلوي، ثم «سحب نقدي».',
        'إذا كان للمحل شركاء، فاختر من يسحب.',
        'اكتب المبلغ وأكّد. ينقص الصندوق، ولا يُحسب السحب مصروفاً على المحل.',
      ],
      tip: 'إن أخذت بضاعة لا مالاً، فاختر «سحب بضاعة».',
    },
    en: {
      q: 'How do I record money that I took for myself?',
      steps: [
        'Press “Quick actions” in the top bar, then “Cash Withdrawal”.',
        'If the shop has partners, choose who takes the money.',
        'Enter the amount and confirm. The cash box goes down, but it doesn’t count as an expense of the shop.',
      ],
      tip: 'If you took goods rather than money, choose “Take Goods”.',
    },
  },
  {
    id: 'cash-book',
    category: 'cash',
    order: 84,
    permission: 'PAGE_CASH_BOOK',
    route: '/cash-book',
    pages: ['/cash-book'],
    keywords: 'كم معي مصاري دفتر حركه اليوم فلوس money much today movements',
    ar: {
      q: 'كيف أعرف كم في الصندوق؟',
      steps: [
        'افتح «دفتر الصندوق» واختر اليوم.',
        'ترى ما دخل وما خرج بكل عملة، ومن أين جاء: مبيعات، دفعات، مشتريات، مصاريف.',
        'لتحتفظ به على ورق اضغط «طباعة ملخص بسيط».',
      ],
    },
    en: {
      q: 'How do I see how much cash is in the drawer?',
      steps: [
        'Open “Cash Book” and choose the day.',
        'You see what came in and went out in each currency, and why: sales, payments, purchases, expenses.',
        'To keep it on paper, press “Print Simple Summary”.',
      ],
    },
  },
  {
    id: 'exchange-rate',
    category: 'cash',
    order: 85,
    adminOnly: true,
    feature: 'multiCurrency',
    route: '/dashboard',
    highlight: 'exchange-rate',
    keywords: 'دولار طلع نزل صرف سعر اليوم dollar today went up rate',
    ar: {
      q: 'كيف أغيّر سعر صرف الدولار؟',
      steps: [
        'اضغط السعر في الشريط العلوي.',
        'اكتب سعر اليوم واضغط «حفظ».',
        'تُحسب به المبيعات الجديدة. الفواتير السابقة تبقى بسعرها.',
      ],
      tip: 'يسألك البرنامج عن السعر كل صباح أيضاً.',
    },
    en: {
      q: 'How do I change the exchange rate?',
      steps: [
        'Press the rate in the top bar.',
        'Enter today’s rate and press “Save”.',
        'New sales use it. Earlier invoices keep theirs.',
      ],
      tip: 'You are also asked for the rate every morning.',
    },
  },
  {
    id: 'currency-exchange',
    category: 'cash',
    order: 86,
    permission: 'PAGE_CURRENCY_EXCHANGE',
    feature: 'currencyExchange',
    route: '/currency-exchanges',
    pages: ['/currency-exchanges'],
    keywords: 'صرفت حولت بدلت دولار ليره صراف تصريف dollars liras swap convert money changer',
    ar: {
      q: 'كيف أسجل تصريف عملة، كدولار إلى ليرة؟',
      steps: [
        'اضغط «إجراءات سريعة» في الشريط العلوي، ثم «تصريف عملة».',
        'اكتب ما أعطيته بعملته، وما أخذته بالعملة الأخرى.',
        'أكّد العملية. ينقص الصندوق بالأولى ويزيد بالثانية.',
      ],
    },
    en: {
      q: 'How do I record an exchange of currencies, such as dollars for liras?',
      steps: [
        'Press “Quick actions” in the top bar, then “Currency Exchange”.',
        'Enter what you gave in one currency, and what you got in the other.',
        'Confirm. The cash box has less of the first and more of the second.',
      ],
    },
  },
];
