import { defineTexts } from '../../core/i18n/texts.ts';

export const offlineTexts = defineTexts({
  and: [', ', '، '],
  giveUpSale: ['Discard sale', 'حذف البيع'],
  giveUpSaleHint: [
    'It will not be recorded: neither its goods nor its money will count. If it did take place, enter it anew.',
    'لن يُسجَّل هذا البيع، ولن تُحتسب بضاعته ولا نقوده. إن كان قد تم فعلاً فأدخله من جديد.',
  ],
  giveUpSaleTitle: ['Discard the sale of {total}?', 'هل تريد حذف البيع بقيمة {total}؟'],
  enteredByHand: ['I have entered it', 'أدخلتُه'],
  enteredByHandHint: [
    'It leaves this list. Make sure that it is among the shop’s sales.',
    'سيُزال من هذه القائمة. تأكّد من وجوده بين مبيعات المحل.',
  ],
  notGivenUp: [
    'This couldn’t be saved, so the sale stays in the list. Try again.',
    'تعذّر حفظ ذلك، فبقي البيع في القائمة. حاول مجدداً.',
  ],
  paidNow: ['paid: {amount}', 'دُفع: {amount}'],
  pendingSaleRefused: [
    'A sale made offline was not accepted. It is kept on this device.',
    'لم تُقبل عملية بيع تمّت دون اتصال، وهي محفوظة على هذا الجهاز.',
  ],
  pendingSalesDamaged: [
    'Some sales made offline could not be read. They are kept on this device; ask for support before clearing its data.',
    'تعذّرت قراءة بعض المبيعات التي تمّت دون اتصال. هي محفوظة على هذا الجهاز؛ تواصل مع الدعم قبل مسح بياناته.',
  ],
  refusedSales: [
    'Sales made offline that were not accepted: {count}',
    'مبيعات تمّت دون اتصال ولم تُقبل: {count}',
  ],
  refusedSalesHint: [
    'These sales are kept only on this device. Put right what the reason says, then send them again or enter them by hand.',
    'هذه المبيعات محفوظة على هذا الجهاز فقط. عالج السبب المذكور ثم أعد إرسالها أو أدخلها يدوياً.',
  ],
  sendAgain: ['Send again', 'إعادة الإرسال'],
  showRefusedSales: ['Show', 'عرض'],
});
