import { expect, test } from 'vitest';
import { helpArticles } from './articles.ts';
import { search } from './search.ts';

/** What shopkeepers ask, as they say it, and the article that answers. */
const questions: readonly (readonly [question: string, article: string])[] = [
  ['من وين ببلش؟', 'start-here'],
  ['كيف ضيف منتج جديد', 'add-product'],
  ['بدي ضيف قسم جديد للمشروبات', 'add-category'],
  ['شلون بيع لزبون', 'make-sale'],
  ['زبون بدو بخمسة آلاف جبنة بس', 'sell-by-total'],
  ['إجا زبون تاني والأول لسا ما خلص', 'hold-sale'],
  ['كيف بيع بالدين', 'sell-on-credit'],
  ['الزبون بدو يدفع نص المبلغ والباقي بعدين', 'sell-on-credit'],
  ['كيف اعمل حسم عالفاتورة', 'give-discount'],
  ['كيف ببيع جبنة بالوزن', 'sell-weighed'],
  ['الزبون رجّع البضاعة شو بعمل', 'return-sale'],
  ['غلطت بالفاتورة وبدي عدلها', 'edit-sale'],
  ['كيف الغي فاتورة', 'cancel-sale'],
  ['وين بلاقي فواتير مبارح', 'find-sale'],
  ['مين عليه ديون إلي', 'collect-debt'],
  ['زبون دفعلي من حسابه القديم', 'collect-debt'],
  ['كم ربحت اليوم؟', 'see-profit'],
  ['كيف سجل بضاعة اشتريتها من التاجر', 'new-purchase'],
  ['بدي سدد للمورد', 'pay-supplier'],
  ['دفعت فاتورة كهربا وين سجلها', 'record-expense'],
  ['أخدت مصاري من الدرج لبيتي', 'withdraw-cash'],
  ['كيف سكر الوردية آخر النهار', 'close-shift'],
  ['ما عم يقبل بيع بيقول افتح وردية', 'open-shift'],
  ['الدولار طلع وين غير سعر الصرف', 'exchange-rate'],
  ['بدي ارفع الأسعار كلها عشرة بالمية', 'update-prices'],
  ['في علبة انكسرت كيف شيلها من المخزون', 'record-spoilage'],
  ['الكمية بالبرنامج غير يلي عالرف', 'adjust-stock'],
  ['بدي اعمل جرد للمحل', 'stocktake'],
  ['كيف اطبع باركود للمواد', 'print-barcodes'],
  ['وين النسخة الاحتياطية', 'back-up'],
  ['بدي حط لوغو المحل عالفاتورة', 'receipt-paper'],
  ['كيف شغّل البرنامج على الموبايل', 'connect-phone'],
  ['نسيت رمز المشرف وبدي غيرو', 'change-pin'],
  ['عندي كرتونة فيها ٢٤ قطعة كيف بيعها بالقطعة', 'add-packaging'],
  ['how do I add a new employee', 'add-user'],
  ['switch to English', 'change-language'],
  ['import my products from excel', 'import-products'],
  ['customer wants a refund', 'return-sale'],
  ['give a customer 10% off', 'give-discount'],
  ['print the receipt again', 'print-receipt'],
  ['how much money is in the drawer', 'cash-book'],
  ['pay rent', 'record-expense'],
  ['which products are running out', 'low-stock'],
  ['wholesale price for some customers', 'price-lists'],
  ['send a client his statement', 'client-statement'],
  ['change the price of a product', 'edit-price'],
  ['where do I put the shop phone number', 'store-info'],
  ['count the stock at the end of the year', 'stocktake'],
  ['milk expired', 'record-spoilage'],
  ['exchange dollars for liras', 'currency-exchange'],
];

/** Asked in other words than any article uses. */
const UNANSWERED: readonly string[] = ['give a customer 10% off'];

test('the right article comes first', () => {
  const missed = questions.filter(([question, wanted]) => {
    const [first] = search(helpArticles, question).results;
    return first?.article.id !== wanted;
  });
  expect(missed.map(([question]) => question)).toEqual(UNANSWERED);
});
