import { defineTexts } from '../../core/i18n/texts.ts';

export const serverSetupTexts = defineTexts({
  mobileSetupAppTooOld: [
    'This app is older than your shop expects. Install the newest version and try again.',
    'هذا التطبيق أقدم مما يتطلبه محلك. ثبّت أحدث إصدار ثم حاول مجدداً.',
  ],
  mobileSetupBadHost: [
    'That does not look like an address. Use something like 192.168.1.20.',
    'هذا لا يشبه عنواناً. اكتب شيئاً مثل \u2066192.168.1.20\u2069.',
  ],
  mobileSetupBadPort: [
    'The port must be a number between 1 and 65535.',
    'يجب أن يكون المنفذ رقماً بين 1 و65535.',
  ],
  mobileSetupBadResponse: [
    'Something answered at that address, but it was not Sarvo. Check the address.',
    'أجاب جهاز على هذا العنوان، لكنه ليس سرفو. تحقق من العنوان.',
  ],
  mobileSetupChecking: ['Checking...', 'جارٍ التحقق...'],
  mobileSetupChooseHint: ['Where does your shop run Sarvo?', 'أين يعمل سرفو في محلك؟'],
  mobileSetupConnected: ['Connected. Save to continue.', 'تم الاتصال. احفظ للمتابعة.'],
  mobileSetupDownloadUnavailable: [
    'The newest version was not found. Check your internet connection, or download it from the maker’s web site.',
    'لم يُعثر على أحدث إصدار. تحقق من اتصالك بالإنترنت، أو نزّله من موقع الشركة المطوّرة.',
  ],
  mobileSetupDownloadUpdate: ['Download the newest version', 'تنزيل أحدث إصدار'],
  mobileSetupEmptyHost: ['Type the address of the shop computer.', 'اكتب عنوان حاسوب المحل.'],
  mobileSetupFind: ['Find my computer', 'البحث عن حاسوبي'],
  mobileSetupFindStop: ['Stop', 'إيقاف'],
  mobileSetupFindStopped: ['Search stopped.', 'توقف البحث.'],
  mobileSetupFinding: ['Looking for your computer on the Wi-Fi...', 'جارٍ البحث عن حاسوبك على شبكة Wi-Fi...'],
  mobileSetupFirewallHint: [
    'If the address is right, the computer may be blocking the connection. On the shop computer, allow Sarvo through Windows Firewall, then test again.',
    'إن كان العنوان صحيحاً فقد يكون الحاسوب يمنع الاتصال. اسمح لسرفو في جدار حماية Windows على حاسوب المحل، ثم اختبر مجدداً.',
  ],
  mobileSetupHint: [
    'Check that the computer is on with Sarvo open, and that both devices are on the same Wi-Fi.',
    'تأكد أن الحاسوب يعمل وسرفو مفتوح عليه، وأن الجهازين على شبكة Wi-Fi نفسها.',
  ],
  mobileSetupModeLocal: ['Shop computer', 'حاسوب المحل'],
  mobileSetupModeLocalSub: ['On the same Wi-Fi as this phone', 'على شبكة Wi-Fi نفسها مع هذا الهاتف'],
  mobileSetupModeOnline: ['Phone only', 'الهاتف فقط'],
  mobileSetupModeOnlineSub: [
    'No computer needed, works over the internet',
    'لا حاجة إلى حاسوب، يعمل عبر الإنترنت',
  ],
  mobileSetupNoWifi: [
    'This phone is not on a Wi-Fi network. Connect to the shop Wi-Fi, then try again.',
    'هذا الهاتف غير متصل بشبكة Wi-Fi. اتصل بشبكة المحل ثم حاول مجدداً.',
  ],
  mobileSetupNotFound: [
    'No Sarvo computer answered on this Wi-Fi. Check that the computer is on with Sarvo open and on the same Wi-Fi, or type the address yourself.',
    'لم يُجب أي حاسوب عليه سرفو على هذه الشبكة. تأكد أن الحاسوب يعمل وسرفو مفتوح عليه وأنه على الشبكة نفسها، أو اكتب العنوان بنفسك.',
  ],
  mobileSetupOnlineBadHost: [
    'That does not look like a store code. Type it like shop-7k3p.',
    'هذا لا يشبه رمز محل. اكتبه مثل \u2066shop-7k3p\u2069.',
  ],
  mobileSetupOnlineEmptyHost: ['Type your store code.', 'اكتب رمز محلك.'],
  mobileSetupOnlineHint: [
    'Type the store code you received. This phone can then sell from anywhere with internet.',
    'اكتب رمز المحل الذي وصلك. بعدها يبيع هذا الهاتف من أي مكان فيه إنترنت.',
  ],
  mobileSetupOnlineServerTooOld: [
    'Your online store runs an older Sarvo that does not support selling from a phone yet. Contact support to update it.',
    'يعمل محلك على الإنترنت بإصدار قديم من سرفو لا يدعم البيع من الهاتف بعد. تواصل مع الدعم لتحديثه.',
  ],
  mobileSetupOnlineUnreachable: [
    'Could not reach that store. Check the link, and that this phone is connected to the internet.',
    'تعذّر الوصول إلى هذا المحل. تحقق من الرمز ومن اتصال هذا الهاتف بالإنترنت.',
  ],
  mobileSetupOrType: ['or type the address', 'أو اكتب العنوان'],
  mobileSetupPort: ['Port', 'المنفذ'],
  mobileSetupSave: ['Save and continue', 'حفظ ومتابعة'],
  mobileSetupServerAddress: ['Computer address', 'عنوان الحاسوب'],
  mobileSetupServerTooOld: [
    'The shop computer is running an older Sarvo that does not know about the phone till. Update Sarvo on the computer, then try again.',
    'حاسوب المحل يعمل بإصدار قديم من سرفو لا يعرف البيع من الهاتف. حدّث سرفو على الحاسوب ثم حاول مجدداً.',
  ],
  mobileSetupStorageRefused: [
    'This phone would not save the settings. Check that storage is allowed for the app.',
    'رفض هذا الهاتف حفظ الإعدادات. تأكد أن التخزين مسموح للتطبيق.',
  ],
  mobileSetupStoreLink: ['Store code', 'رمز المحل'],
  mobileSetupStoreLinkHint: [
    'The code you received, like shop-7k3p.',
    'الرمز الذي وصلك، مثل \u2066shop-7k3p\u2069.',
  ],
  mobileSetupTest: ['Test connection', 'اختبار الاتصال'],
  mobileSetupTitle: ['Connect this phone to your shop', 'اربط هذا الهاتف بمحلك'],
  mobileSetupUnreachable: [
    'Could not reach that computer. Check the address, and that the computer is on with Sarvo open.',
    'تعذّر الوصول إلى هذا الحاسوب. تحقق من العنوان وأن الحاسوب يعمل وسرفو مفتوح عليه.',
  ],
  mobileSetupWhereToFind: [
    'The address is on the shop computer: Settings, Hardware tab, POS Setup Info.',
    'تجد العنوان على حاسوب المحل: الإعدادات، تبويب الأجهزة، معلومات إعداد نقطة البيع.',
  ],
});
