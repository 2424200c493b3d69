import { defineTexts } from '../../core/i18n/texts.ts';
import { movementTexts } from '../owners/movement-texts.ts';
import { ownerGoodsTexts } from '../owners/owner-goods-texts.ts';

export const withdrawalTexts = defineTexts({
  allPartners: movementTexts.allPartners,
  active: ['Active', 'فعّالة'],
  activeWithdrawalsOnlyCount: ['({count} active)', '(الفعّالة: {count})'],
  allStatuses: ['All Statuses', 'كل الحالات'],
  cancelledStatus: movementTexts.cancelledStatus,
  capitalReduction: ownerGoodsTexts.capitalReduction,
  errorLoadingData: ['Failed to load data.', 'تعذّر تحميل البيانات.'],
  errorLoadingGoodsTaken: [
    'Could not load the goods-taken list. Please try again.',
    'تعذّر تحميل قائمة البضاعة المسحوبة. حاول مجدداً.',
  ],
  errorUndoingOwnerWithdrawal: [
    'Could not undo this withdrawal. Please try again.',
    'تعذّر التراجع عن هذا السحب. حاول مجدداً.',
  ],
  goodsKpiNet: ['Net withdrawn', 'صافي المسحوب'],
  goodsKpiNetHint: ['after anything put back', 'بعد ما أُعيد'],
  goodsKpiTotalReturned: ['Put back', 'أُعيد'],
  goodsKpiTotalWithdrawn: ['Total goods withdrawn', 'إجمالي البضاعة المسحوبة'],
  goodsReturned: ['{n|item|items} put back', 'أُعيدت {n|مادة واحدة|مادتان|مواد|مادة}'],
  goodsTakenIntro: [
    'Stock you took out of the business for personal use. Not a loss and not an expense — it reduces your capital, never your profit.',
    'بضاعة سحبتها من المحل لاستعمالك الشخصي. ليست خسارة ولا مصروفاً — تُنقص رأس مالك ولا تمسّ الربح.',
  ],
  goodsTakenTab: ['Goods Taken', 'البضاعة المسحوبة'],
  goodsUndoJumpHint: ['Show the withdrawal this undoes', 'إظهار السحب الذي يلغيه هذا'],
  goodsUndoOfWithdrawal: ['Undo of withdrawal #{id}', 'تراجع عن السحب رقم {id}'],
  noGoodsTakenInPeriod: ['No goods taken in this period.', 'لا بضاعة مسحوبة في هذه الفترة.'],
  noPartnerWithdrawalsInPeriod: ['No withdrawals recorded in this period.', 'لا مسحوبات في هذه الفترة.'],
  noWithdrawalsMatchFilter: ['No withdrawals match this filter.', 'لا مسحوبات تطابق هذا المرشح.'],
  partnerWithdrawalsTab: ['Business Withdrawals', 'مسحوبات نقدية'],
  partner: movementTexts.partner,
  personalWithdrawalTitle: ['Personal Withdrawal', 'سحب نقدي'],
  putBack: ['put back', 'أُعيدت'],
  takenBy: ownerGoodsTexts.takenBy,
  undo: ['Undo', 'تراجع'],
  withdrawalsPageSubtitle: [
    'Money and goods taken out of the business by you or a partner',
    'ما سحبته أنت أو شريكك من المحل من مال وبضاعة',
  ],
});
