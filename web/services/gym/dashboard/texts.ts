import { defineTexts } from '../../../core/i18n/texts.ts';
import { gymTexts } from '../texts.ts';

export const gymHomeTexts = defineTexts({
  ...gymTexts,
  gymDashboardSub: ['Check-ins, renewals and debts at a glance', 'الحضور والتجديدات والديون في نظرة واحدة'],
  gymDashboardTitle: ['Gym today', 'النادي اليوم'],
  gymEndedOn: ['Ended', 'انتهى'],
  gymExpiredNotRenewed: ['Expired, not renewed', 'منتهٍ ولم يُجدَّد'],
  gymExpiringSoon: ['Expiring soon', 'ينتهي قريباً'],
  gymFrozenMembers: ['Frozen', 'مجمّد'],
  gymKpiActive: ['Active subscriptions', 'اشتراكات فعّالة'],
  gymKpiCheckInsToday: ['Check-ins today', 'حضور اليوم'],
  gymKpiExpiringSoon: ['Expiring within 7 days', 'تنتهي خلال 7 أيام'],
  gymKpiInGymNow: ['In the gym now', 'في النادي الآن'],
  gymKpiTotalDue: ['Unpaid subscriptions', 'اشتراكات غير مدفوعة'],
  gymRecentCheckIns: ['Latest check-ins', 'آخر الحضور'],
  gymShowAll: ['Show all', 'عرض الكل'],
  gymWithDebt: ['Owing money', 'عليهم ديون'],
});
