import { type HelpArticle } from '../article.ts';

/** What only some kinds of shops do. */
export const serviceArticles: readonly HelpArticle[] = [
  {
    id: 'book-appointment',
    category: 'selling',
    order: 21,
    feature: 'appointments',
    route: '/appointments',
    pages: ['/appointments'],
    keywords: 'حجز دور حلاق صالون موعد booking queue barber salon walk-in reserve',
    ar: {
      q: 'كيف أحجز موعداً لزبون؟',
      steps: [
        'افتح «المواعيد» واضغط الوقت الفارغ عند الحلاق.',
        'اكتب اسم الزبون واختر الخدمة، ثم اضغط «احجز».',
        'من جاء بلا موعد أضفه إلى «الدور».',
        'عندما ينتهي اضغط «انتهى – استلام الدفع» لتفتح فاتورته.',
      ],
    },
    en: {
      q: 'How do I book an appointment?',
      steps: [
        'Open “Appointments” and tap a free time of the barber.',
        'Enter the customer’s name, choose the service, and press “Book”.',
        'Who comes without an appointment joins the “Queue”.',
        'When they are done, press “Done – take payment” to make their invoice.',
      ],
    },
  },
  {
    id: 'gym-member',
    category: 'selling',
    order: 22,
    permission: 'PAGE_SUBSCRIPTIONS',
    feature: 'subscriptions',
    route: '/gym/members',
    pages: ['/gym', '/gym/members'],
    keywords: 'عضو اشتراك نادي مشترك جيم تجديد member subscription gym renew join',
    ar: {
      q: 'كيف أسجل عضواً في النادي؟',
      steps: [
        'أنشئ خطة أولاً إن لم توجد: افتح «خطط الاشتراك» واضغط «خطة جديدة».',
        'افتح «الأعضاء» واضغط «عضو جديد»، واكتب اسمه وهاتفه.',
        'اضغط «حفظ واشتراك»، واختر الخطة وسجّل الدفع.',
        'عندما يأتي سجّل دخوله من «تسجيل الحضور».',
      ],
    },
    en: {
      q: 'How do I sign up a gym member?',
      steps: [
        'If there is no plan yet, make one: open “Plans” and press “New plan”.',
        'Open “Members”, press “New member”, and enter the name and phone number.',
        'Press “Save and subscribe”, choose the plan and record the payment.',
        'When they come in, record it in “Check-in”.',
      ],
    },
  },
  {
    id: 'take-repair',
    category: 'selling',
    order: 23,
    permission: 'PAGE_REPAIR',
    feature: 'deviceRepair',
    route: '/repair-tickets',
    pages: ['/repair-tickets'],
    keywords: 'تصليح صيانه جهاز موبايل عطل repair fix broken device ticket',
    ar: {
      q: 'كيف أستلم جهازاً للصيانة؟',
      steps: [
        'افتح «الصيانة» واضغط «صيانة جديدة».',
        'اكتب اسم الزبون وهاتفه، والجهاز والعطل، وموعد التسليم.',
        'اضغط «حفظ وطباعة الإيصال» وأعط الزبون إيصاله.',
        'كلما تقدم العمل غيّر حالته من «تغيير الحالة».',
      ],
    },
    en: {
      q: 'How do I take in a device for repair?',
      steps: [
        'Open “Repairs” and press “New Repair”.',
        'Enter the customer’s name and phone number, the device and its fault, and when it will be ready.',
        'Press “Save & Print Receipt” and give the customer the receipt.',
        'As the work goes on, use “Change status”.',
      ],
    },
  },
];
