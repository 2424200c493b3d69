import { defineTexts } from '../../core/i18n/texts.ts';

export const quickActionTexts = defineTexts({
  newPurchase: ['New Purchase', 'مشترى جديد'],
  qaAddClientHint: ['A new customer account', 'حساب زبون جديد'],
  qaAddProductHint: ['A new item for sale', 'مادة جديدة للبيع'],
  qaCurrencyExchange: ['Currency Exchange', 'تصريف عملة'],
  qaCurrencyExchangeHint: ['Swap cash between currencies', 'تبديل النقد بين العملات'],
  qaDepositCashHint: ['Put money into the till', 'إيداع مال في الصندوق'],
  qaExpense: ['New Expense', 'مصروف جديد'],
  qaExpenseHint: ['Rent, bills, salaries…', 'إيجار، فواتير، رواتب…'],
  qaNewPurchaseHint: ['Receive goods from a supplier', 'استلام بضاعة من مورد'],
  qaNewSaleHint: ['Sell to a customer', 'البيع لزبون'],
  qaSubtitle: ['Your everyday tasks, one tap away from any page', 'مهامك اليومية بضغطة واحدة من أي صفحة'],
  qaTakeGoodsHint: ['Goods for personal use', 'بضاعة للاستعمال الشخصي'],
  qaTitle: ['Quick actions', 'إجراءات سريعة'],
  qaWithdrawCash: ['Cash Withdrawal', 'سحب نقدي'],
  qaWithdrawCashHint: ['Take money out of the till', 'أخذ مال من الصندوق'],
});
