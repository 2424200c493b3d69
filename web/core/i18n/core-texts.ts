import { defineTexts } from './texts.ts';

/** Texts that every screen may use. */
export const coreTexts = defineTexts({
  add: ['Add', 'إضافة'],
  atTodaysRate: ["at today's rate", 'بسعر اليوم'],
  balance: ['Balance', 'الرصيد'],
  cameraScanMobileOnly: [
    'Camera scanning is available on phones and tablets.',
    'المسح بالكاميرا متاح على الهواتف والأجهزة اللوحية.',
  ],
  cameraScanNeedsHttps: [
    'Camera scanning needs a secure (https) connection.',
    'يحتاج المسح بالكاميرا إلى اتصال آمن (https).',
  ],
  cameraScanUnsupportedBrowser: [
    'This browser does not support camera scanning.',
    'هذا المتصفح لا يدعم المسح بالكاميرا.',
  ],
  cancel: ['Cancel', 'إلغاء'],
  changePin: ['Change PIN', 'تغيير الرمز'],
  close: ['Close', 'إغلاق'],
  configDamaged: [
    "This program's configuration could not be read ({faults}). Default settings are in use; ask for support.",
    'تعذّرت قراءة إعدادات البرنامج ({faults}). تُستخدم الإعدادات الافتراضية؛ اطلب الدعم.',
  ],
  confirm: ['Confirm', 'تأكيد'],
  debtLabel: ['Debt', 'الدين'],
  delete: ['Delete', 'حذف'],
  edit: ['Edit', 'تعديل'],
  error: ['Error', 'خطأ'],
  fxDiffSinceInvoices: ['Exchange difference since the invoices', 'فرق الصرف منذ الفواتير'],
  inStock: ['in stock', 'متوفر'],
  listSeparator: [', ', '، '],
  loading: ['Loading', 'جارٍ التحميل'],
  logout: ['Logout', 'تسجيل الخروج'],
  noAnswer: [
    "The shop's computer doesn't answer. Check that it is on and on the same network, then try again.",
    'حاسوب المحل لا يستجيب. تأكد أنه يعمل وعلى الشبكة نفسها، ثم حاول مجدداً.',
  ],
  outOfStock: ['Out of stock', 'نفد المخزون'],
  pageNotLoaded: [
    'This page could not be opened. Check the connection and try again.',
    'تعذّر فتح هذه الصفحة. تحقق من الاتصال وحاول مجدداً.',
  ],
  pinDefaultNotice: [
    'The supervisor PIN is {pin}. Change it in the lock settings, so that only you know it.',
    'رمز المشرف هو {pin}. غيّره من إعدادات القفل كي لا يعرفه سواك.',
  ],
  pinRequired: ['Supervisor PIN required', 'رمز المشرف مطلوب'],
  pinRequiredReports: ['Enter PIN to access Reports', 'أدخل الرمز للدخول إلى التقارير'],
  pinRequiredSettings: ['Enter PIN to access Settings', 'أدخل الرمز للدخول إلى الإعدادات'],
  posEscapeHatch: ['Supervisor PIN Required', 'رمز المشرف مطلوب'],
  save: ['Save', 'حفظ'],
  saving: ['Saving', 'جارٍ الحفظ'],
  scanWithCamera: ['Scan with camera', 'المسح بالكاميرا'],
  search: ['Search', 'بحث'],
  sessionExpired: ['Your session expired. Please sign in again.', 'انتهت جلستك. يرجى تسجيل الدخول مجدداً.'],
  storeFull: [
    "This device has no room to keep settings, or sales made without connection. Clear the browser's data for other pages.",
    'لا مكان على هذا الجهاز لحفظ الإعدادات أو المبيعات التي تتم دون اتصال. امسح بيانات المتصفح للصفحات الأخرى.',
  ],
  sypNew: ['SYP', 'ل.س'],
  uncategorized: ['Uncategorized', 'غير مصنف'],
});
