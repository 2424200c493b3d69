import { type HelpArticle } from '../article.ts';

const onSettings = { category: 'settings', route: '/settings', pages: ['/settings'] } as const;

export const settingsArticles: readonly HelpArticle[] = [
  {
    id: 'open-settings',
    category: 'settings',
    order: 120,
    permission: 'PAGE_SETTINGS',
    route: '/settings',
    pages: ['/settings'],
    keywords: `
      اعدادات settings options ضبط preferences رمز pin code open asks gear طلب قفل اعدل بغير
      locked خيارات configure المدير setup طالب ارقام بفوت`,
    ar: {
      q: 'أين الإعدادات، وما الرمز الذي تطلبه؟',
      steps: [
        'اضغط المسنن في الشريط العلوي. على الهاتف تجد «الإعدادات» في قائمة حسابك.',
        'اكتب رمز المشرف، وهو أربعة أرقام. في محل جديد يذكره الشريط الملوّن أعلى الشاشة.',
        'اختر القسم: «عام»، أو «الفاتورة»، أو «الأجهزة والمعدات».',
      ],
      tip: 'غيّر الرمز الأول كي لا يعرفه سواك.',
    },
    en: {
      q: 'Where are the settings, and which PIN do they ask for?',
      steps: [
        'Press the gear in the top bar. On a phone, “Settings” is in your account menu.',
        'Enter the supervisor PIN of four digits. In a new shop, the coloured strip at the top of the screen tells it.',
        'Choose “General”, “Invoice”, or “Hardware & Devices”.',
      ],
      tip: 'Change the first PIN, so that only you know it.',
    },
  },
  {
    ...onSettings,
    id: 'store-info',
    order: 121,
    adminOnly: true,
    highlight: 'store-info',
    keywords: `
      محل shop دكان store غيرو phone changed الوصل الموبايل عنوان رقم هاتف receipt number
      عالفاتوره اسم name moved new wrong address street top قديم put غلط ضريبي انتقلنا tax contact
      نقلت شارع مكان printed another`,
    ar: {
      q: 'كيف أغيّر اسم المحل ورقم هاتفه؟',
      steps: [
        'اضغط مسنن «الإعدادات»، وستجد «معلومات المحل» في قسم «عام».',
        'اكتب الاسم والهاتف والعنوان، واضغط «حفظ الإعدادات». تظهر على الفواتير والإيصالات.',
      ],
    },
    en: {
      q: 'How do I change the shop’s name and phone number?',
      steps: [
        'Press the gear, “Settings”; “Store Information” is under “General”.',
        'Enter the name, phone and address, and press “Save Settings”. They stand on your invoices and receipts.',
      ],
    },
  },
  {
    ...onSettings,
    id: 'receipt-paper',
    order: 122,
    adminOnly: true,
    highlight: 'receipt-settings',
    keywords: `
      فاتوره paper printer الورقه طابعه ورق رول roll printed receipt الطباعه bill عالوصل اللوغو
      صغير طلعت logo صوره picture brand image عريض wide حط خط width smaller letters narrow مقصوصه
      off size cuts المحل add عرض حراريه كبير thermal bigger ناقصه ماركه cut ضيق قياس مقاس small
      font مظبوط top right side الكتابه الطرف الخط mm تقص الكلام فوق set`,
    ar: {
      q: 'كيف أضع شعار المحل على الإيصال وأحدد عرض الورق؟',
      steps: [
        'اضغط مسنن «الإعدادات»، ثم «الفاتورة».',
        'اختر عرض ورق طابعتك.',
        'عند «شعار الإيصال» اضغط «اختيار صورة».',
        'اضغط «حفظ الإعدادات»، واطبع إيصالاً لتتأكد.',
      ],
    },
    en: {
      q: 'How do I put my logo on the receipt and set the paper width?',
      steps: [
        'Press the gear, “Settings”, then “Invoice”.',
        'Choose the width of your printer’s paper.',
        'At “Receipt logo”, press “Choose image”.',
        'Press “Save Settings”, and print a receipt to check.',
      ],
    },
  },
  {
    ...onSettings,
    id: 'back-up',
    order: 123,
    permission: 'PAGE_SETTINGS',
    highlight: 'database-section',
    keywords: `
      copy نسخه احتياطي نسخ data معلومات حفظ بيانات فلاشه خايف usb safe save lose breaks تضيع تروح
      everything keep يخرب google drive الكمبيوتر computer ضياع خوف هارد disk stick afraid flash
      case عفلاشه work`,
    ar: {
      q: 'كيف آخذ نسخة احتياطية من بياناتي؟',
      steps: [
        'اضغط مسنن «الإعدادات»، وستجد «قاعدة البيانات والنسخ الاحتياطي» في قسم «عام».',
        'اضغط «تصدير ملف قاعدة البيانات». يُحفظ ملف واحد فيه كل شيء.',
        'انسخ الملف إلى فلاشة أو مكان خارج هذا الحاسوب.',
      ],
      tip: 'يحفظ البرنامج نسخة كل يوم أيضاً. اجعلها في مجلد على قرص آخر إن استطعت.',
    },
    en: {
      q: 'How do I make a backup of my data?',
      steps: [
        'Press the gear, “Settings”; “Database & Backup” is under “General”.',
        'Press “Export database file”. You get a single file with everything in it.',
        'Copy the file to a USB stick or another place outside this computer.',
      ],
      tip: 'A copy is also kept every day. Let its folder be on another disk if you can.',
    },
  },
  {
    ...onSettings,
    id: 'restore-backup',
    order: 124,
    adminOnly: true,
    highlight: 'database-section',
    keywords: `
      كمبيوتر computer laptop pc حاسوب لابتوب معلومات new data جديد بيانات راحت put رجع back خرب
      restore broke bring died old القديمه استعاده recover backup move lost انقل لجهاز everything
      فرمتت النسخه ضاعت انمسحت انحذفت تعطل crashed انسرق نقلت محلي over transfer stolen dead stick
      formatted windows طلعت الكهربا ساوي file اشتريت disappeared كلها hard disk`,
    ar: {
      q: 'كيف أستعيد بياناتي من نسخة احتياطية؟',
      steps: [
        'اضغط مسنن «الإعدادات»، وستجد «قاعدة البيانات والنسخ الاحتياطي» في قسم «عام».',
        'اضغط «استعادة نسخة احتياطية» واختر الملف.',
        'أكّد، وانتظر حتى يعيد البرنامج تشغيل نفسه.',
      ],
      tip: 'تحل النسخة محل البيانات الحالية كلها، فصدّر الحالية أولاً.',
    },
    en: {
      q: 'How do I restore my data from a backup?',
      steps: [
        'Press the gear, “Settings”; “Database & Backup” is under “General”.',
        'Press “Restore from backup” and choose the file.',
        'Confirm, and wait until the program has started again.',
      ],
      tip: 'The backup takes the place of all data that is there now, so export that first.',
    },
  },
  {
    ...onSettings,
    id: 'reset-shop',
    order: 125,
    adminOnly: true,
    highlight: 'database-section',
    keywords: `
      مسح erase delete start remove ابدا all beginning begin كلشي test الصفر جديد scratch wipe
      تجربه everything zero clean data فضي new تجريبي فرمته demo fresh clear صفحه بيضا ارجع اول
      over empty كنت التجارب again`,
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
    order: 126,
    adminOnly: true,
    feature: 'mobilePos',
    highlight: 'devices',
    keywords: `
      موبايل tablet phone عالتلفون mobile جوال android sell بيع device cashier wifi شبكه جهاز
      كاشير network app own tills install اضافي الكمبيوتر بحط computer موبايلي اندرويد واي فاي
      تاني second سوا نقطه wireless together نزل التطبيق walk around connect ماشي بالمحل شبك son
      التابلت find`,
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
    order: 127,
    adminOnly: true,
    keywords: `
      الرمز code pin digits نسيت supervisor forgot lost مشرف ضيعت نسيان forgotten المدير manager
      غير سري numbers new ارقام رقم asking يطلب جديد قفل lock كلمه password secret السر stop
      everybody الاعدادات set another`,
    ar: {
      q: 'كيف أغيّر رمز المشرف؟',
      steps: [
        'افتح قائمة حسابك: الدائرة التي فيها أول حرف من اسمك في الشريط العلوي.',
        'اضغط «تغيير الرمز».',
        'اكتب الرمز الحالي، ثم الجديد من أربعة أرقام مرتين، واضغط «حفظ».',
      ],
      tip: 'لكل جهاز رمزه، ويُطلب قبل الإعدادات والتقارير والحذف. احفظه في مكان آمن: لا يمكن تغييره دون الرمز الحالي.',
    },
    en: {
      q: 'How do I change the supervisor PIN?',
      steps: [
        'Open your account menu: the circle with your initial in the top bar.',
        'Press “Change PIN”.',
        'Enter the current PIN, then the new one of four digits twice, and press “Save”.',
      ],
      tip: 'Each device has its own PIN; it is asked for before settings, reports and deleting. Keep it safe: it can’t be changed without the current one.',
    },
  },
  {
    id: 'appearance',
    category: 'settings',
    order: 128,
    adminOnly: true,
    keywords: `
      لون color theme الوان ثيم مظهر colour الالوان look شكل dark change غير غامق mode bigger
      background خلفيه ازرق الشاشه خضرا عجبني blue حلو other`,
    ar: {
      q: 'كيف أغيّر ألوان البرنامج؟',
      steps: [
        'افتح قائمة حسابك في الشريط العلوي واضغط «المظهر».',
        'اختر «مخصص»، ثم الألوان، وانظر النتيجة في «معاينة».',
        'اضغط «حفظ». ولتعود إلى البداية اضغط «استعادة الافتراضي».',
      ],
    },
    en: {
      q: 'How do I change the colours of the program?',
      steps: [
        'Open your account menu in the top bar and press “Appearance”.',
        'Choose “Custom”, then the colours; “Preview” shows how they look.',
        'Press “Save”. To go back to the beginning, press “Reset to defaults”.',
      ],
    },
  },
  {
    id: 'add-currency',
    category: 'settings',
    order: 129,
    adminOnly: true,
    feature: 'multiCurrency',
    route: '/settings',
    highlight: 'receipt-settings',
    pages: ['/settings'],
    keywords: `
      يورو دولار euro تركي dollars usd بالسوري currency ليره وليره pays اقبض زبون يدفع customer
      الزباين accept foreign tourist system second اجنبي سايح مغترب mixed other take money تركيا
      بيع cash`,
    ar: {
      q: 'كيف أبيع بالدولار أو بعملة أخرى أيضاً؟',
      steps: [
        'اضغط مسنن «الإعدادات»، ثم «الفاتورة».',
        'عند «العملات» اختر العملة من «إضافة عملة»، واكتب سعر صرفها، واضغط «حفظ».',
        'عند البيع اختر العملة التي يدفع بها الزبون.',
      ],
    },
    en: {
      q: 'How do I take dollars or another currency as well?',
      steps: [
        'Press the gear, “Settings”, then “Invoice”.',
        'Under “Currencies”, choose it in “Add a currency”, enter its exchange rate, and press “Save”.',
        'When you sell, choose the currency in which the customer pays.',
      ],
    },
  },
  {
    id: 'drive-backup',
    category: 'settings',
    order: 130,
    adminOnly: true,
    feature: 'googleDriveBackup',
    route: '/settings',
    highlight: 'database-section',
    pages: ['/settings'],
    keywords: `
      درايف google غوغل cloud سحابه gmail نسخه backup copy online upload انترنت data saved عالنت
      internet automatically جيميل اونلاين نت automatic ارفع تضل ربط store every day`,
    ar: {
      q: 'كيف أحفظ نسخة على الإنترنت في Google Drive؟',
      steps: [
        'اضغط مسنن «الإعدادات»، وستجد «النسخ السحابي (Google Drive)» في قسم «عام».',
        'اضغط «ربط Google Drive» وادخل بحسابك في النافذة التي تُفتح.',
        'بعدها تُرفع نسخة كل يوم وحدها. ولترفع واحدة فوراً اضغط «نسخ احتياطي الآن».',
      ],
    },
    en: {
      q: 'How do I keep a copy on the internet, in Google Drive?',
      steps: [
        'Press the gear, “Settings”; “Cloud backup (Google Drive)” is under “General”.',
        'Press “Connect Google Drive” and sign in with your account in the window that opens.',
        'From then on a copy is uploaded every day. To upload one at once, press “Back up now”.',
      ],
    },
  },
  {
    id: 'scale-labels',
    category: 'settings',
    order: 131,
    adminOnly: true,
    feature: 'scaleBarcodes',
    route: '/settings',
    highlight: 'scale-labels',
    pages: ['/settings'],
    keywords: `
      الميزان scale sticker weighing weight لصاقه لزقه label ملصق باركود barcode بيطلع يقراها قاري
      machine scan read بتنقرا الخضرا الجبنه cas rongta plu ميزاني شاور printed يعطيني بيفهمها
      deli recognised ورقه wrong يشتغل عالكاشير till inside`,
    ar: {
      q: 'كيف أمسح ملصقات الميزان؟',
      steps: [
        'اضغط مسنن «الإعدادات»، ثم «الأجهزة والمعدات».',
        'عند «إعدادات باركود الميزان» شغّل «تفعيل قراءة باركود الميزان»، واختر ما على الملصق: «الوزن (كغ)» أو «السعر».',
        'اضغط «حفظ الإعدادات»، ثم امسح ملصقاً في «بيع جديد» لتتأكد.',
      ],
      tip: 'الميزان يحتاج إلى أرقام موادك: افتح «المواد»، واضغط «المزيد» ثم «تصدير رموز الميزان».',
    },
    en: {
      q: 'How do I scan the labels of my scale?',
      steps: [
        'Press the gear, “Settings”, then “Hardware & Devices”.',
        'At “Scale Barcode Settings”, tick “Enable scale barcode parsing” and choose what the label holds: “Weight (kg)” or “Price”.',
        'Press “Save Settings”, then scan a label in “Create New Sale” to check.',
      ],
      tip: 'The scale needs the numbers of your products: open “Products”, press “More”, then “Export PLU List”.',
    },
  },
  {
    id: 'second-till',
    category: 'settings',
    order: 132,
    adminOnly: true,
    feature: 'posTerminals',
    route: '/settings',
    highlight: 'devices',
    pages: ['/settings'],
    keywords: `
      كمبيوتر computers لابتوب laptop pc كاشيرين cashiers تاني another second جهازين سوا register
      counter يبيعو selling نقطه till terminal pos together more both جبت same connect بنفس المحل
      اربط add checkout`,
    ar: {
      q: 'كيف أشغّل حاسوباً ثانياً للبيع؟',
      steps: [
        'صِل الحاسوبين بالشبكة نفسها.',
        'على حاسوب المحل اضغط مسنن «الإعدادات»، ثم «الأجهزة والمعدات». ستجد «معلومات إعداد نقاط البيع».',
        'شغّل البرنامج على الحاسوب الثاني كنقطة بيع، واكتب فيه «عنوان IP» و«المنفذ» الظاهرين.',
        'ادخل باسمك وكلمة مرورك. يبيع الحاسوبان من المخزون نفسه.',
      ],
    },
    en: {
      q: 'How do I sell on a second computer?',
      steps: [
        'Connect both computers to the same network.',
        'On the shop’s computer, press the gear, “Settings”, then “Hardware & Devices”. There is the “POS Setup Info”.',
        'Start the program on the second computer as a till, and type in the “IP Address” and the “Port”.',
        'Sign in with your name and password. Both computers sell from the same stock.',
      ],
    },
  },
  {
    id: 'change-password',
    category: 'settings',
    order: 133,
    adminOnly: true,
    feature: 'userManagement',
    route: '/settings',
    highlight: 'add-user',
    pages: ['/settings'],
    keywords: `
      كلمه password باسورد المرور login سر forgot نسي نسيت forgotten موظف employee الكاشير cashier
      worker السر جديد غير يدخل new reset log الدخول sign حطلو ali anymore يفوت احمد`,
    ar: {
      q: 'كيف أغيّر كلمة مرور مستخدم؟',
      steps: [
        'اضغط مسنن «الإعدادات»، ثم «المستخدمون والصلاحيات».',
        'اختر المستخدم من القائمة واضغط «تغيير كلمة المرور».',
        'اكتب كلمة المرور الجديدة مرتين واحفظها.',
      ],
    },
    en: {
      q: 'How do I change a user’s password?',
      steps: [
        'Press the gear, “Settings”, then “Users & Access”.',
        'Choose the user in the list and press “Change Password”.',
        'Enter the new password twice and save it.',
      ],
    },
  },
];
