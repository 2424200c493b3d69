import { defineTexts } from '../../core/i18n/texts.ts';

export const ledgerTexts = defineTexts({
  credit: ['Credit', 'رصيد دائن'],
  owes: ['Owes', 'عليه'],
  paySupplier: ['Pay Supplier', 'الدفع للمورد'],
  receivePayment: ['Receive Payment', 'استلام دفعة'],
  settled: ['Settled', 'مسدّد'],
  theyOweUs: ['They owe us', 'لنا عندهم'],
  weOweThem: ['We owe', 'علينا لهم'],
});
