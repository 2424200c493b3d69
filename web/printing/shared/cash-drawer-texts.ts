import { defineTexts } from '../../core/i18n/texts.ts';

export const cashDrawerTexts = defineTexts({
  cashBookCashFromSales: ['Cash from sales', 'نقد المبيعات'],
  cashBookCashFromSalesTooltip: [
    'What selling actually left in the drawer: total sales collected less any refunds paid out. Not the invoiced total (credit sales are not cash) and not the Net, which also takes in expenses, purchases, debt payments and deposits.',
    'ما تركه البيع فعلاً في الصندوق: المقبوض من المبيعات ناقص ما رُدّ للزبائن. ليس مجموع الفواتير (فالبيع بالدين ليس نقداً) وليس الصافي الذي يشمل أيضاً المصاريف والمشتريات وتسديد الديون والإيداعات.',
  ],
  cashOut: ['Cash Out', 'مدفوعات أخرى'],
  collected: ['Total sales collected', 'المقبوض من المبيعات'],
  drawerBalanceRefunds: ['Balance Refunds', 'ردّ الأرصدة'],
  drawerBalanceRefundsTooltip: [
    'Net effect of today’s Erase-Balance cash refunds on this currency’s drawer — negative when a client was refunded, positive when a supplier refunded us.',
    'أثر ردّ الأرصدة نقداً اليوم على صندوق هذه العملة: سالب عند الردّ لزبون، وموجب عندما يردّ لنا مورد.',
  ],
  drawerDeposits: ['Deposits', 'الإيداعات'],
  drawerDepositsTooltip: [
    'Cash deposited into the business today (Business Deposits / Contribute Capital) — raises this currency’s drawer.',
    'نقد أودعه المالك أو الشركاء في المحل اليوم، يزيد صندوق هذه العملة.',
  ],
  drawerExchange: ['Exchange', 'تصريف العملات'],
  drawerExchangeTooltip: [
    'Net effect of today’s currency exchanges on this currency’s drawer — positive when this currency was received, negative when it was given up.',
    'أثر تصريف العملات اليوم على صندوق هذه العملة: موجب عند استلامها، وسالب عند دفعها.',
  ],
  drawerWithdrawals: ['Withdrawals', 'المسحوبات'],
  drawerWithdrawalsTooltip: [
    'Cash withdrawn from the business today (Withdraw Profit / Withdraw Deposit) — lowers this currency’s drawer.',
    'نقد سحبه المالك أو الشركاء من المحل اليوم، ينقص صندوق هذه العملة.',
  ],
  paymentsIn: ['Payments In', 'ديون مقبوضة'],
  paymentsInTooltip: [
    'Cash received today from clients paying old debts (deferred payments).',
    'نقد قُبض اليوم من زبائن سدّدوا ديوناً سابقة.',
  ],
  paymentsOut: ['Payments Out', 'ديون مدفوعة'],
  paymentsOutTooltip: [
    'Cash paid today to suppliers for old debts (deferred payments).',
    'نقد دُفع اليوم لموردين عن ديون سابقة.',
  ],
  refunded: ['Refunded', 'المبالغ المردودة'],
  sales: ['Sales', 'المبيعات'],
});
