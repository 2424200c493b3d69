import { defineTexts } from '../../../core/i18n/texts.ts';
import { gymTexts } from '../texts.ts';

export const deskTexts = defineTexts({
  ...gymTexts,
  gymAlreadyCheckedInNote: [
    'This member was checked in today at {time}, so no new entry was recorded.',
    'سُجّل حضور هذا العضو اليوم الساعة \u2066{time}\u2069، فلم يُسجَّل حضور جديد.',
  ],
  gymAwaitingSub: [
    'Search for a member above and the result of the check will appear here.',
    'ابحث عن عضو أعلاه لتظهر نتيجة التحقق هنا.',
  ],
  gymAwaitingTitle: ['Ready for the next member', 'جاهز للعضو التالي'],
  gymCheckInEnterHint: ['checks in the first match', 'يسجّل حضور أول نتيجة'],
  gymCheckInSearchPlaceholder: ['Member name or phone…', 'اسم العضو أو هاتفه…'],
  gymCheckInSub: [
    'Search a member by name or phone, then check them in',
    'ابحث عن العضو بالاسم أو الهاتف ثم سجّل حضوره',
  ],
  gymCheckInTitle: ['Reception check-in', 'تسجيل الحضور عند الاستقبال'],
  gymCheckedInAt: ['In at', 'دخل'],
  gymFilterInsideNow: ['Inside now', 'في الداخل الآن'],
  gymInToday: ['Checked in today', 'حضر اليوم'],
  gymLeftAt: ['Left at', 'خرج'],
  gymNoMatch: ['No member matches.', 'لا يوجد عضو مطابق.'],
  gymOpenMember: ['Member card', 'بطاقة العضو'],
  gymOverrideIn: ['Let in anyway (admin)', 'إدخاله رغم ذلك (للمدير)'],
  gymPlanLabel: ['Plan', 'الخطة'],
  gymStatCheckInsToday: ['Check-ins today', 'حضور اليوم'],
  gymStatDeniedToday: ['Refused today', 'مرفوضون اليوم'],
  gymStatInGymNow: ['In the gym now', 'في النادي الآن'],
  gymTodayCheckIns: ["Today's check-ins", 'سجل حضور اليوم'],
});
