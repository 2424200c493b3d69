import { defineTexts } from '../../core/i18n/texts.ts';

/** What the owners' cash dialogs say. */
export const ownerTexts = defineTexts({
  confirmContributeCapitalTitle: ['Confirm Contribution', 'تأكيد الإيداع'],
  confirmWithdrawProfitTitle: ['Confirm Withdrawal', 'تأكيد السحب'],
  contributeCapitalChoosePartner: ['Who is this contribution for?', 'لمن هذا الإيداع؟'],
  contributeCapitalChoosePartnerHint: [
    'This business has more than one partner on record. Pick who this contribution belongs to.',
    'لهذا المحل أكثر من شريك. اختر صاحب هذا الإيداع.',
  ],
  contributeCapitalSaved: ['Contribution recorded', 'سُجّل الإيداع'],
  contributeCapitalSubtitle: ['Put money into the business for yourself', 'ضع مالاً في المحل لحسابك'],
  contributionDateLabel: ['Deposit date', 'تاريخ الإيداع'],
  errorLoadingContributeCapital: [
    'Could not load Contribute Capital. Please try again.',
    'تعذّر تحميل إضافة رأس المال. حاول مجدداً.',
  ],
  errorSavingContributeCapital: [
    'Could not record the contribution. Please try again.',
    'تعذّر تسجيل الإيداع. حاول مجدداً.',
  ],
  errorSavingWithdrawProfit: [
    'Could not record the withdrawal. Please try again.',
    'تعذّر تسجيل السحب. حاول مجدداً.',
  ],
  ownerWithdrawalCashInBox: ['Cash in box', 'النقد في الصندوق'],
  ownerWithdrawalSubtitle: ['Take cash out of the business for yourself', 'اسحب نقداً من المحل لنفسك'],
  personalWithdrawalBreakdownToggle: ['What makes up this figure?', 'ممّ يتكوّن هذا الرقم؟'],
  personalWithdrawalLedgerOnlyLabel: [
    'Your capital less drawings (profit not yet closed)',
    'رأس مالك ناقص مسحوباتك (دون أرباح لم تُقفل بعد)',
  ],
  personalWithdrawalOverdrawHint: [
    'Taking more than this? The extra becomes money you owe the business.',
    'تسحب أكثر من هذا؟ الزيادة تصبح ديناً عليك للمحل.',
  ],
  personalWithdrawalOwedLabel: ['You owe the business', 'عليك للمحل'],
  personalWithdrawalTitle: ['Personal Withdrawal', 'سحب شخصي'],
  personalWithdrawalWillOweWarning: [
    'This leaves you owing the business {amount}. You can still record it.',
    'بعد هذا السحب يصبح عليك للمحل {amount}. يمكنك تسجيله مع ذلك.',
  ],
  personalWithdrawalYoursLabel: ['Yours at the business', 'لك عند المحل'],
  withdrawAction: ['Withdraw', 'سحب'],
  withdrawForAllPartners: ['Withdraw for all partners', 'سحب لكل الشركاء'],
  withdrawProfitAllocatedShare: ['Profit allocated to you', 'أرباح وُزّعت عليك'],
  withdrawProfitAvailable: ['Profit not yet taken', 'أرباح لم تُسحب بعد'],
  withdrawProfitAvailableIsWholeBusiness: [
    'This is the whole business’s available profit, not this partner’s own share.',
    'هذه أرباح المحل كله المتاحة، لا حصة هذا الشريك وحده.',
  ],
  withdrawProfitCapitalIn: ['Capital you put in', 'رأس المال الذي وضعته'],
  withdrawProfitCashShortWarning: [
    "There isn't enough {currency} cash on hand right now ({amount} available) — you can still withdraw against overall profit, but the money isn't physically there in {currency} today.",
    'لا يوجد نقد كافٍ بعملة {currency} الآن (المتوفر {amount}) — يمكنك السحب من الأرباح عموماً، لكن المال غير موجود فعلياً بعملة {currency} اليوم.',
  ],
  withdrawProfitChoosePartner: ['Who is this withdrawal for?', 'لمن هذا السحب؟'],
  withdrawProfitChoosePartnerHint: [
    'This business has more than one partner on record. Pick who this withdrawal belongs to.',
    'لهذا المحل أكثر من شريك. اختر صاحب هذا السحب.',
  ],
  withdrawProfitCurrentAccount: ['Your account with the business', 'حسابك مع المحل'],
  withdrawProfitCurrentAccountLedgerOnly: [
    'Your capital and drawings (profit not yet closed to your account)',
    'رأس مالك ومسحوباتك (دون أرباح لم تُقفل في حسابك بعد)',
  ],
  withdrawProfitDrawings: ['Taken out (drawings)', 'ما سحبته'],
  withdrawProfitForAllPartners: [
    'For: all partners (split by ownership %)',
    'لحساب: كل الشركاء (حسب نسبة الملكية)',
  ],
  withdrawProfitForOwner: ['For', 'لحساب'],
  withdrawProfitGoodsTaken: ['Goods taken (at cost)', 'بضاعة مسحوبة (بالتكلفة)'],
  withdrawProfitHowCalculated: ['How is this worked out?', 'كيف يُحسب هذا؟'],
  withdrawProfitLegacyPersonal: ['Personal expenses recorded', 'مصاريف شخصية مسجّلة'],
  withdrawProfitLiveProfitShare: ['Your profit share so far', 'حصتك من الأرباح حتى الآن'],
  withdrawProfitNetBalance: ['Net', 'الصافي'],
  withdrawProfitNetProfitAllTime: ['Profit earned (all time)', 'الأرباح المحققة (منذ البداية)'],
  withdrawProfitOrChooseOne: ['or choose one partner', 'أو اختر شريكاً واحداً'],
  withdrawProfitRemainingAfter: ['Remaining after this withdrawal', 'المتبقي بعد هذا السحب'],
  withdrawProfitSaved: ['Withdrawal recorded', 'سُجّل السحب'],
  withdrawProfitSplitAllPartners: ['Split across all partners', 'التوزيع على كل الشركاء'],
  withdrawProfitSplitAllPartnersBadge: ['By ownership %', 'حسب نسبة الملكية'],
  withdrawProfitSplitPreview: ['Split preview (each partner’s own share)', 'معاينة التوزيع (حصة كل شريك)'],
  withdrawProfitWithdrawnSoFar: ['Already taken out', 'سُحب من قبل'],
  withdrawProfitYourShare: ['Your share', 'حصتك'],
  withdrawalDateLabel: ['Withdrawal date', 'تاريخ السحب'],
});
