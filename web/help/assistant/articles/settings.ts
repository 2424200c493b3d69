import { type HelpArticle } from '../article.ts';

const onSettings = { category: 'settings', route: '/settings', pages: ['/settings'] } as const;

export const settingsArticles: readonly HelpArticle[] = [
  {
    ...onSettings,
    id: 'store-info',
    order: 100,
    adminOnly: true,
    highlight: 'store-info',
    keywords: 'محل اسم عنوان رقم هاتف ضريبي shop name address tax contact',
    ar: {
      q: 'كيف أغيّر اسم المحل ورقم هاتفه؟',
      steps: [
        'افتح «الإعدادات»، وستجد «معلومات المحل» في قسم «عام».',
        'اكتب الاسم والهاتف والعنوان واحفظ. تظهر على الفواتير والإيصالات.',
      ],
    },
    en: {
      q: 'How do I change the shop’s name and phone number?',
      steps: [
        'Open “Settings”; “Store Information” is under “General”.',
        'Enter the name, phone and address, and save. They stand on your invoices and receipts.',
      ],
    },
  },
  {
    ...onSettings,
    id: 'receipt-paper',
    order: 101,
    adminOnly: true,
    highlight: 'receipt-settings',
    keywords: 'فاتوره ورق عرض رول صوره حراريه thermal paper width roll picture 58 80',
    ar: {
      q: 'كيف أضع شعار المحل على الإيصال وأحدد عرض الورق؟',
      steps: [
        'افتح «الإعدادات» ثم «الفاتورة».',
        'اختر عرض ورق طابعتك.',
        'عند «شعار الإيصال» اضغط «اختيار صورة».',
        'اضغط «حفظ الإعدادات»، واطبع إيصالاً لتتأكد.',
      ],
    },
    en: {
      q: 'How do I put my logo on the receipt and set the paper width?',
      steps: [
        'Open “Settings”, then “Invoice”.',
        'Choose the width of your printer’s paper.',
        'At “Receipt logo”, press “Choose image”.',
        'Press “Save Settings”, and print a receipt to check.',
      ],
    },
  },
  {
    ...onSettings,
    id: 'back-up',
    order: 102,
    permission: 'PAGE_SETTINGS',
    highlight: 'database-section',
    keywords: 'احتياطي حفظ بيانات ضياع usb فلاشه google drive data safe copy save lose',
    ar: {
      q: 'كيف آخذ نسخة احتياطية من بياناتي؟',
      steps: [
        'افتح «الإعدادات»، وستجد «قاعدة البيانات والنسخ الاحتياطي» في قسم «عام».',
        'اضغط «تصدير ملف قاعدة البيانات». يُحفظ ملف واحد فيه كل شيء.',
        'انسخ الملف إلى فلاشة أو مكان خارج هذا الحاسوب.',
      ],
      tip: 'يحفظ البرنامج نسخة كل يوم أيضاً. اجعلها في مجلد على قرص آخر إن استطعت.',
    },
    en: {
      q: 'How do I make a backup of my data?',
      steps: [
        'Open “Settings”; “Database & Backup” is under “General”.',
        'Press “Export database file”. You get a single file with everything in it.',
        'Copy the file to a USB stick or another place outside this computer.',
      ],
      tip: 'A copy is also kept every day. Let its folder be on another disk if you can.',
    },
  },
  {
    ...onSettings,
    id: 'restore-backup',
    order: 103,
    adminOnly: true,
    highlight: 'database-section',
    keywords: 'استعاده رجع بيانات حاسوب جديد كمبيوتر restore recover new computer move',
    ar: {
      q: 'كيف أستعيد بياناتي من نسخة احتياطية؟',
      steps: [
        'افتح «الإعدادات»، وستجد «قاعدة البيانات والنسخ الاحتياطي» في قسم «عام».',
        'اضغط «استعادة نسخة احتياطية» واختر الملف.',
        'أكّد، وانتظر حتى يعيد البرنامج تشغيل نفسه.',
      ],
      tip: 'تحل النسخة محل البيانات الحالية كلها، فصدّر الحالية أولاً.',
    },
    en: {
      q: 'How do I restore my data from a backup?',
      steps: [
        'Open “Settings”; “Database & Backup” is under “General”.',
        'Press “Restore from backup” and choose the file.',
        'Confirm, and wait until the program has started again.',
      ],
      tip: 'The backup takes the place of all data that is there now, so export that first.',
    },
  },
  {
    ...onSettings,
    id: 'reset-shop',
    order: 104,
    adminOnly: true,
    highlight: 'database-section',
    keywords: 'مسح كلشي من جديد تجريبي فرمته erase everything demo fresh clear all',
    ar: {
      q: 'كيف أصفّر البرنامج وأبدأ ببيانات فارغة؟',
      steps: [
        'خذ نسخة احتياطية أولاً: «الإعدادات»، ثم «تصدير ملف قاعدة البيانات».',
        'اضغط «مسح قاعدة البيانات» واقرأ التحذير.',
        'أكّد. تُحذف كل المواد والفواتير والحسابات نهائياً.',
      ],
    },
    en: {
      q: 'How do I reset the program and start empty?',
      steps: [
        'Take a backup first: “Settings”, then “Export database file”.',
        'Press “Reset database” and read the warning.',
        'Confirm. All products, invoices and accounts are deleted for good.',
      ],
    },
  },
  {
    ...onSettings,
    id: 'connect-phone',
    order: 105,
    adminOnly: true,
    feature: 'mobilePos',
    highlight: 'devices',
    keywords:
      'موبايل جوال اندرويد واي فاي wifi شبكه جهاز تاني كاشير اضافي android tablet second device network app',
    ar: {
      q: 'كيف أشغّل البرنامج على الهاتف؟',
      steps: [
        'صِل الهاتف بشبكة Wi-Fi نفسها التي عليها حاسوب المحل.',
        'افتح التطبيق على الهاتف، واختر «حاسوب المحل»، ثم اضغط «البحث عن حاسوبي».',
        'إن لم يجده فاكتب العنوان الظاهر على الحاسوب في «الإعدادات»، قسم «الأجهزة والمعدات».',
        'اضغط «حفظ ومتابعة»، وادخل باسمك وكلمة مرورك. يظهر الهاتف بعدها في قائمة «الأجهزة».',
      ],
    },
    en: {
      q: 'How do I use the program on a phone?',
      steps: [
        'Connect the phone to the same Wi-Fi as the shop’s computer.',
        'Open the app on the phone, choose “Shop computer”, and press “Find my computer”.',
        'If it isn’t found, type the address that the computer shows in “Settings”, under “Hardware & Devices”.',
        'Press “Save and continue”, and sign in with your name and password. The phone is then listed in “Devices”.',
      ],
    },
  },
  {
    id: 'change-pin',
    category: 'settings',
    order: 106,
    adminOnly: true,
    keywords: 'مشرف نسيت سري قفل supervisor forgot lock secret code',
    ar: {
      q: 'كيف أغيّر رمز المشرف؟',
      steps: [
        'افتح قائمة حسابك: الدائرة التي فيها أول حرف من اسمك في الشريط العلوي.',
        'اضغط «تغيير الرمز».',
        'اكتب الرمز الجديد من أربعة أرقام مرتين واحفظ.',
      ],
      tip: 'يُطلب هذا الرمز قبل فتح الإعدادات والتقارير. غيّر الرمز الأول قبل أن يعرفه الموظفون.',
    },
    en: {
      q: 'How do I change the supervisor PIN?',
      steps: [
        'Open your account menu: the circle with your initial in the top bar.',
        'Press “Change PIN”.',
        'Enter the new PIN of four digits twice, and save.',
      ],
      tip: 'It is asked for before settings and reports open. Change the first one before your staff know it.',
    },
  },
  {
    id: 'appearance',
    category: 'settings',
    order: 107,
    adminOnly: true,
    keywords: 'لون الوان شكل ثيم مظهر color colour theme look',
    ar: {
      q: 'كيف أغيّر ألوان البرنامج؟',
      steps: [
        'افتح قائمة حسابك في الشريط العلوي واضغط «المظهر».',
        'اختر الألوان، وانظر النتيجة في «معاينة».',
        'اضغط «حفظ». ولتعود إلى البداية اضغط «استعادة الافتراضي».',
      ],
    },
    en: {
      q: 'How do I change the colours of the program?',
      steps: [
        'Open your account menu in the top bar and press “Appearance”.',
        'Choose the colours; “Preview” shows how they look.',
        'Press “Save”. To go back to the beginning, press “Reset to defaults”.',
      ],
    },
  },
];
