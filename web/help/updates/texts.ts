import { defineTexts } from '../../core/i18n/texts.ts';

export const updateTexts = defineTexts({
  checkForUpdates: ['Check for updates', 'التحقق من التحديثات'],
  checkingForUpdates: ['Checking for updates…', 'جارٍ التحقق من التحديثات…'],
  updateAndroidDownloadAgain: ['Download again', 'التنزيل مجدداً'],
  updateAndroidOpenedBody: [
    'Version {version} is downloading in your browser. When it finishes, open the file and tap Install. Your data stays as it is.',
    'يجري تنزيل الإصدار {version} في المتصفح. عند انتهائه افتح الملف واضغط «تثبيت». تبقى بياناتك كما هي.',
  ],
  updateAndroidOpenedTitle: ['The download has started', 'بدأ التنزيل'],
  updateAvailableShort: ['Update available', 'يتوفر تحديث'],
  updateCheckFailed: ['Check failed', 'فشل التحقق'],
  updateCheckFailedHint: [
    'Could not check for updates. Please try again later.',
    'تعذّر التحقق من التحديثات. حاول مجدداً لاحقاً.',
  ],
  updateCheckNoConnection: ['No connection', 'لا يوجد اتصال'],
  updateCheckOfflineHint: [
    "Couldn't reach the update server — check your internet connection and try again.",
    'تعذّر الوصول إلى خادم التحديثات. تحقق من اتصالك بالإنترنت وحاول مجدداً.',
  ],
  updateDownloadFailed: [
    'The update could not be downloaded. Check your internet connection, then check for updates again.',
    'تعذّر تنزيل التحديث. تحقق من اتصالك بالإنترنت ثم أعد التحقق من التحديثات.',
  ],
  updateDownloadNow: ['Download the update', 'تنزيل التحديث'],
  updateDownloading: ['Downloading update…', 'جارٍ تنزيل التحديث…'],
  updateHintBody: [
    'Version {version} is ready to download. Install updates as soon as they arrive to get the latest fixes and features.',
    'الإصدار {version} جاهز للتنزيل. ثبّت التحديثات فور وصولها لتحصل على أحدث الإصلاحات والمزايا.',
  ],
  updateHintDetails: ["What's new?", 'ما الجديد؟'],
  updateHintReadyBody: [
    'Restart the program to install version {version}. It only takes a few seconds.',
    'أعد تشغيل البرنامج لتثبيت الإصدار {version}. لا يستغرق ذلك سوى ثوانٍ.',
  ],
  updateHintReadyTitle: ['The update is ready to install', 'التحديث جاهز للتثبيت'],
  updateHintTitle: ['A new update is available', 'يتوفر تحديث جديد'],
  updateInstallFailed: [
    'The installer did not start. Your data is safe: go on working, and try again later.',
    'لم يبدأ برنامج التثبيت. بياناتك بأمان: تابع عملك وحاول مجدداً لاحقاً.',
  ],
  updateInstallNow: ['Install now', 'التثبيت الآن'],
  updateInstallShort: ['Restart & install', 'إعادة التشغيل والتثبيت'],
  updateRestartConfirm: [
    'This will close Sarvo and restart it to install version {version}. Continue?',
    'سيُغلق سرفو ويُعاد تشغيله لتثبيت الإصدار {version}. هل تريد المتابعة؟',
  ],
  upToDate: ['Up to date', 'لديك أحدث إصدار'],
  whatsNewButton: ["What's new", 'ما الجديد'],
  whatsNewComingTag: ['In the next update', 'في التحديث القادم'],
  whatsNewCurrentTag: ['In your current version', 'في إصدارك الحالي'],
  whatsNewNoNotes: ['No notes were published for this update.', 'لم تُنشر ملاحظات لهذا التحديث.'],
  whatsNewSubtitle: [
    'The latest improvements and additions to the program',
    'أحدث التحسينات والإضافات في البرنامج',
  ],
  whatsNewTitle: ["What's new", 'ما الجديد'],
});
