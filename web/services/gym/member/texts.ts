import { defineTexts } from '../../../core/i18n/texts.ts';
import { memberListTexts } from '../members/texts.ts';

export const memberTexts = defineTexts({
  ...memberListTexts,
  gymActivityLog: ['Activity log', 'سجل النشاط'],
  gymAge: ['Age', 'العمر'],
  gymCancelHint: [
    'Cancelling stops the subscription. To refund money, make a return on its sale.',
    'الإلغاء يوقف الاشتراك. لإعادة المال سجّل مرتجعاً على فاتورته.',
  ],
  gymCancelSubscription: ['Cancel subscription', 'إلغاء الاشتراك'],
  gymCancelled: ['Subscription cancelled', 'أُلغي الاشتراك'],
  gymCheckInsThisMonth: ['Visits this month', 'زيارات هذا الشهر'],
  gymConfirmSubscribe: ['Confirm and record the sale', 'تأكيد وتسجيل البيع'],
  gymEdit: ['Edit', 'تعديل'],
  gymEmergencyContact: ['Emergency contact', 'جهة الطوارئ'],
  gymErr_SUB_ACTIVE_CONFIRM: [
    'The current subscription is still active. Confirm the early renewal first.',
    'الاشتراك الحالي ما زال فعّالاً. أكّد التجديد المبكر أولاً.',
  ],
  gymErr_SUB_ALREADY_QUEUED: [
    'A renewal is already scheduled for this member. Another one can be added once it starts.',
    'لهذا العضو تجديد مجدول. يمكن إضافة آخر بعد أن يبدأ.',
  ],
  gymErr_SUB_FROZEN: [
    'The current subscription is frozen. Unfreeze it before renewing.',
    'الاشتراك الحالي مجمّد. ألغِ تجميده قبل التجديد.',
  ],
  gymErr_SUB_OVERLAP: [
    'The chosen start date falls within an existing subscription period. Choose a later date.',
    'تاريخ البداية المختار يقع ضمن فترة اشتراك قائم. اختر تاريخاً لاحقاً.',
  ],
  gymEvent_CANCELLED: ['Cancelled', 'إلغاء'],
  gymEvent_CREATED: ['Subscribed', 'اشتراك'],
  gymEvent_FROZEN: ['Frozen', 'تجميد'],
  gymEvent_OVERRIDE: ['Admin override', 'تجاوز من المدير'],
  gymEvent_RENEWED: ['Renewed', 'تجديد'],
  gymEvent_UNFROZEN: ['Unfrozen', 'إلغاء التجميد'],
  gymFreeze: ['Freeze', 'تجميد'],
  gymFreezeAllowance: [
    'Left on this subscription: {days|freeze day|freeze days}, {times|freeze|freezes}.',
    'المتبقي في هذا الاشتراك: أيام التجميد {days}، ومراته {times}.',
  ],
  gymFreezeHistory: ['Freezes', 'مرات التجميد'],
  gymFreezeOverride: ["Go beyond the plan's allowance (admin)", 'تجاوز ما تسمح به الخطة (للمدير)'],
  gymFreezeTimes: ['Freezes allowed', 'مرات التجميد المسموحة'],
  gymFrozen: ['Subscription frozen', 'جُمّد الاشتراك'],
  gymInvalidAmount: ['Enter a valid amount.', 'أدخل مبلغاً صحيحاً.'],
  gymNoSubscriptionYet: ['This member has no subscription yet.', 'لا اشتراك لهذا العضو بعد.'],
  gymPaidDays: ['First day {start}, last day {end}', 'أول يوم {start}، وآخر يوم {end}'],
  gymPaidDaysOver: [
    'The last day has passed already: the member would pay for days that are gone.',
    'آخر يوم مضى أصلاً، فسيدفع العضو عن أيام انتهت.',
  ],
  gymPaidNow: ['Paid now', 'المدفوع الآن'],
  gymPersonalInfo: ['Personal details', 'البيانات الشخصية'],
  gymPickPlan: ['Pick a plan.', 'اختر خطة.'],
  gymPlanNoPrice: [
    'This plan has no price yet. Set it from the Plans page first.',
    'لم يُحدَّد سعر هذه الخطة بعد. حدّده أولاً من صفحة خطط الاشتراك.',
  ],
  gymProfileSaved: ['Details saved', 'حُفظت البيانات'],
  gymQueuedFrom: ['Renewal scheduled from {start}', 'تجديد مجدول من {start}'],
  gymReason: ['Reason', 'السبب'],
  gymRecentVisits: ['Recent visits', 'آخر الزيارات'],
  gymRemainingAsDebt: ['The rest is recorded as a debt on the member:', 'يُسجَّل الباقي ديناً على العضو:'],
  gymRenewActiveConfirm: [
    'I confirm renewing before the current subscription ends',
    'أؤكّد التجديد قبل انتهاء الاشتراك الحالي',
  ],
  gymRenewActiveStart: [
    'The new subscription will start on {start}, right after the current one ends.',
    'يبدأ الاشتراك الجديد في {start}، مباشرة بعد انتهاء الحالي.',
  ],
  gymRenewActiveText: [
    '{plan} runs until {end} ({n|day|days} left).',
    '{plan} مستمر حتى {end} (الأيام المتبقية: {n}).',
  ],
  gymRenewActiveTitle: ['This member already has an active subscription', 'لهذا العضو اشتراك فعّال'],
  gymRenewBlockedFrozen: [
    'The current subscription is frozen. Unfreeze it first, since its end date will move.',
    'الاشتراك الحالي مجمّد. ألغِ تجميده أولاً، لأن تاريخ انتهائه سيتغيّر.',
  ],
  gymRenewBlockedQueued: [
    'A renewal is already scheduled ({plan}, {start} → {end}). Another one can be added once it starts.',
    'يوجد تجديد مجدول ({plan}، من {start} إلى {end}). يمكن إضافة آخر بعد أن يبدأ.',
  ],
  gymRenewBlockedTitle: ['A new subscription cannot be added now', 'لا يمكن إضافة اشتراك جديد الآن'],
  gymStartAuto: ['Automatic', 'تلقائي'],
  gymStartCustom: ['Pick a date', 'اختيار تاريخ'],
  gymStartFromPreviousEnd: ['From the old end date', 'من تاريخ الانتهاء السابق'],
  gymStartHint: [
    'Automatic: right after the current subscription if it is still running, otherwise today.',
    'تلقائي: مباشرة بعد الاشتراك الحالي إن كان مستمراً، وإلا فمن اليوم.',
  ],
  gymSubscriptionHistory: ['Subscriptions', 'الاشتراكات'],
  gymSubscriptionSaved: ['Subscription saved', 'حُفظ الاشتراك'],
});
