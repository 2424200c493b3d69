import { defineTexts } from '../../core/i18n/texts.ts';

export const databaseTexts = defineTexts({
  baseCurrencyLabel: ['Base currency', 'العملة الأساسية'],
  databaseMayBeReplaced: [
    'No answer came, so the data may have been replaced. Reload the page and look at them before you try again.',
    'لم يصل جواب، فربما استُبدلت البيانات. أعد تحميل الصفحة وراجعها قبل أن تحاول مجدداً.',
  ],
  databaseSection: ['Database & Backup', 'قاعدة البيانات والنسخ الاحتياطي'],
  exportDatabaseButton: ['Export database file', 'تصدير ملف قاعدة البيانات'],
  exportDatabaseError: [
    'Could not export the database. Please try again.',
    'تعذّر تصدير قاعدة البيانات. حاول مجدداً.',
  ],
  exportDatabaseHint: [
    "Download a complete backup of this app's database as a single .zip file. If you hit an error or see unexpected data, export it and send the file to support so we can inspect a copy.",
    'نزّل نسخة احتياطية كاملة من قاعدة بيانات البرنامج في ملف ‎.zip واحد. إذا واجهت خطأً أو ظهرت بيانات غير متوقعة، فصدّرها وأرسل الملف إلى الدعم لفحص نسخة منها.',
  ],
  exportDatabaseSuccess: [
    'Database exported. Check your downloads folder.',
    'صُدّرت قاعدة البيانات. تجدها في مجلد التنزيلات.',
  ],
  exporting: ['Exporting…', 'جارٍ التصدير…'],
  exportLogButton: ['Export log file', 'تصدير ملف السجل'],
  exportLogError: ['Could not export the log file. Please try again.', 'تعذّر تصدير ملف السجل. حاول مجدداً.'],
  exportLogHint: [
    "Download the app's backend log file. Send this along with (or instead of) the database export when support asks what happened.",
    'نزّل ملف سجل خادم البرنامج. أرسله مع ملف قاعدة البيانات أو بدلاً منه عندما يسألك الدعم عما حدث.',
  ],
  exportLogNotAvailable: [
    'No log file yet — nothing has been logged since this was set up.',
    'لا يوجد ملف سجل بعد، فلم يُسجَّل شيء منذ الإعداد.',
  ],
  exportLogSuccess: ['Log exported. Check your downloads folder.', 'صُدّر السجل. تجده في مجلد التنزيلات.'],
  resetDatabaseButton: ['Reset database', 'مسح قاعدة البيانات'],
  resetDatabaseConfirm: [
    'This will PERMANENTLY DELETE all data (sales, products, purchases, everything) and restart the app with an empty database. This cannot be undone. Are you sure?',
    'سيُحذف كل شيء نهائياً (المبيعات والمواد والمشتريات وكل البيانات) ويُعاد تشغيل البرنامج بقاعدة بيانات فارغة. لا يمكن التراجع عن ذلك. هل أنت متأكد؟',
  ],
  resetDatabaseConfirmNoReseed: [
    'This will PERMANENTLY DELETE all data, including the demo dataset, and restart with a completely empty database (demo data will NOT be reseeded). This cannot be undone. Are you sure?',
    'ستُحذف كل البيانات نهائياً، بما فيها البيانات التجريبية، ويُعاد التشغيل بقاعدة بيانات فارغة تماماً (لن تُعاد البيانات التجريبية). لا يمكن التراجع عن ذلك. هل أنت متأكد؟',
  ],
  resetDatabaseError: [
    'Could not reset the database. Please try again.',
    'تعذّر مسح قاعدة البيانات. حاول مجدداً.',
  ],
  resetDatabaseReseedDemoLabel: ['Reseed demo data after reset', 'إعادة البيانات التجريبية بعد المسح'],
  resetDatabaseSuccess: [
    'Database reset. The app is restarting — please wait…',
    'مُسحت قاعدة البيانات. يُعاد تشغيل البرنامج، يرجى الانتظار…',
  ],
  resetting: ['Resetting…', 'جارٍ المسح…'],
  restartHintDontClose: [
    'Please keep the app open — it will refresh on its own.',
    'أبقِ البرنامج مفتوحاً، وسيُحدَّث من تلقاء نفسه.',
  ],
  restartPhaseAlmost: ['Almost ready…', 'أوشك على الانتهاء…'],
  restartPhaseLoading: ['Loading your data…', 'جارٍ تحميل بياناتك…'],
  restartPhasePatience: [
    'Still working — this can take a little longer on some machines.',
    'ما زال العمل جارياً، وقد يستغرق وقتاً أطول قليلاً على بعض الأجهزة.',
  ],
  restartPhaseStarting: ['Restarting services…', 'جارٍ إعادة تشغيل الخدمات…'],
  restoreDatabaseButton: ['Restore from backup', 'استعادة نسخة احتياطية'],
  restoreDatabaseConfirm: [
    'This will REPLACE all current data with the contents of the backup. Are you sure? Passwords and rights stay as they are today.',
    'ستُستبدل كل البيانات الحالية بمحتوى النسخة الاحتياطية. هل أنت متأكد؟ تبقى كلمات المرور والصلاحيات كما هي اليوم.',
  ],
  restoreDatabaseError: [
    'Could not restore the database. Make sure you upload a valid backup zip.',
    'تعذّرت استعادة قاعدة البيانات. تأكد من اختيار ملف نسخة احتياطية صالح بصيغة zip.',
  ],
  restoreDatabaseSuccess: [
    'Database restored. The app is restarting — please wait…',
    'استُعيدت قاعدة البيانات. يُعاد تشغيل البرنامج، يرجى الانتظار…',
  ],
  restoreFirstHint: [
    'Did you use Sarvo on another computer? Choose its backup, for example from a USB stick, then sign in as you did there.',
    'هل كنت تستعمل سرفو على حاسوب آخر؟ اختر نسخته الاحتياطية، من ذاكرة USB مثلاً، ثم سجّل الدخول بحسابك السابق.',
  ],
  restoreFirstWait: [
    'A large shop takes a minute or two. Keep the app open.',
    'يستغرق المحل الكبير دقيقة أو دقيقتين. أبقِ البرنامج مفتوحاً.',
  ],
  restoring: ['Restoring…', 'جارٍ الاستعادة…'],
});

export const backupTexts = defineTexts({
  backupFailedTitle: ['The last attempt to take a backup failed.', 'فشلت آخر محاولة لأخذ نسخة احتياطية.'],
  backupNoticeAction: ['Backup settings', 'إعدادات النسخ الاحتياطي'],
  eventAtStart: ['on the main computer, at its start', 'على الحاسوب الرئيسي عند التشغيل'],
  eventExport: ['Exported', 'تصدير'],
  eventReset: ['Reset', 'مسح'],
  eventRestore: ['Restored', 'استعادة'],
  eventsTitle: ['Who exported, restored or reset the data', 'من صدّر البيانات أو استعادها أو مسحها'],
  backupLastLabel: ['Last backup:', 'آخر نسخة احتياطية:'],
  backupLocationBrowseButton: ['Browse…', 'استعراض…'],
  backupLocationLabel: ['Backup folder location', 'موقع مجلد النسخ الاحتياطي'],
  backupLocationResolvedHint: ['Backups are currently saved to:', 'تُحفظ النسخ الاحتياطية حالياً في:'],
  backupLocationSaveButton: ['Save location', 'حفظ الموقع'],
  backupLocationSaveError: [
    'Could not save this location — check that the folder is writable.',
    'تعذّر حفظ هذا الموقع، تأكد من إمكانية الكتابة في المجلد.',
  ],
  backupLocationSaveSuccess: [
    'Backup location saved. A backup to the new folder will run now.',
    'حُفظ الموقع. ستُنشأ الآن نسخة احتياطية في المجلد الجديد.',
  ],
  backupLocationSaving: ['Saving…', 'جارٍ الحفظ…'],
  backupLocationServerPathHint: [
    'This path is resolved on the server machine, not on this screen.',
    'هذا المسار على حاسوب الخادم، لا على هذا الجهاز.',
  ],
  backupNeverHint: [
    'Your data is not backed up. Check that the backup folder is writable.',
    'بياناتك بلا نسخة احتياطية. تأكد من إمكانية الكتابة في مجلد النسخ.',
  ],
  backupNeverTitle: ['No backup has been taken yet.', 'لم تُؤخذ أي نسخة احتياطية بعد.'],
  backupOpenFolderButton: ['Open folder', 'فتح المجلد'],
  backupOpenFolderFailed: ['Could not open the backup folder.', 'تعذّر فتح مجلد النسخ الاحتياطي.'],
  backupOpenFolderNotFound: [
    'The backup folder could not be found. It may have been deleted, or its drive or network share is not connected.',
    'تعذّر العثور على مجلد النسخ الاحتياطي. ربما حُذف، أو أن القرص أو المجلد المشترك غير متصل.',
  ],
  backupSettingsLoadFailed: [
    'Could not load the backup location setting.',
    'تعذّر تحميل إعداد موقع النسخ الاحتياطي.',
  ],
  driveAccountLabel: ['Google account:', 'حساب Google:'],
  driveBackupNowButton: ['Back up now', 'نسخ احتياطي الآن'],
  driveBackupNowDone: ['Backup uploaded to Google Drive.', 'رُفعت النسخة الاحتياطية إلى Google Drive.'],
  driveBackupNowFailed: [
    'Could not upload the backup to Google Drive.',
    'تعذّر رفع النسخة الاحتياطية إلى Google Drive.',
  ],
  driveConnectButton: ['Connect Google Drive', 'ربط Google Drive'],
  driveConnectFailed: [
    'Could not start the Google sign-in. Please try again.',
    'تعذّر بدء تسجيل الدخول إلى Google. حاول مجدداً.',
  ],
  driveConnectOpened: [
    'Google has opened in your browser. Finish signing in there, then come back to this window.',
    'فُتحت صفحة Google في المتصفح. أكمل تسجيل الدخول هناك ثم عُد إلى هذه النافذة.',
  ],
  driveDisconnectButton: ['Disconnect', 'إلغاء الربط'],
  driveDisconnectConfirm: [
    'Disconnect Google Drive? Daily backups will stop being uploaded. Backups already in your Drive are not deleted.',
    'هل تريد إلغاء ربط Google Drive؟ سيتوقف رفع النسخ اليومية، ولن تُحذف النسخ الموجودة في حسابك.',
  ],
  driveDisconnected: ['Google Drive disconnected.', 'أُلغي ربط Google Drive.'],
  driveDisconnectFailed: ['Could not disconnect Google Drive.', 'تعذّر إلغاء ربط Google Drive.'],
  driveLastAttemptFailed: ['The last upload did not succeed.', 'لم تنجح عملية الرفع الأخيرة.'],
  driveLastAttemptLabel: ['Last attempt:', 'آخر محاولة:'],
  driveLastAttemptOk: ['The last backup was uploaded successfully.', 'رُفعت آخر نسخة احتياطية بنجاح.'],
  driveNotConnectedHint: [
    'Send a copy of each daily backup to your own Google Drive. The files go to your Drive and use your storage; Sarvo never keeps a copy.',
    'أرسل نسخة من كل نسخة احتياطية يومية إلى حسابك في Google Drive. تُحفظ الملفات في حسابك ومن مساحتك، ولا يحتفظ سرفو بأي نسخة.',
  ],
  driveNoUploadYet: [
    'Connected. The next daily backup will be uploaded.',
    'تم الربط. ستُرفع النسخة اليومية القادمة.',
  ],
  driveReconnectNeeded: [
    'This connection can no longer be used on this computer. Please connect Google Drive again.',
    'لم يعد هذا الربط صالحاً على هذا الحاسوب. اربط Google Drive من جديد.',
  ],
  driveSectionTitle: ['Cloud backup (Google Drive)', 'النسخ السحابي (Google Drive)'],
  driveWorking: ['Working…', 'جارٍ العمل…'],
});
