import { type StockReason } from '../../../domain/records/stock.ts';
import { type Text, defineTexts } from '../../core/i18n/texts.ts';

/** Why stock moved, in words. */
export const stockReasonTexts = defineTexts({
  stockReason_OPENING_STOCK: ['Opening stock', 'مخزون افتتاحي'],
  stockReason_OPENING_STOCK_CORRECTION: ['Opening count corrected', 'تصحيح المخزون الافتتاحي'],
  stockReason_PURCHASE: ['Purchase', 'شراء'],
  stockReason_PURCHASE_CANCEL: ['Purchase cancel', 'إلغاء شراء'],
  stockReason_PURCHASE_RETURN: ['Purchase Return', 'مرتجع شراء'],
  stockReason_SALE: ['Sale', 'بيع'],
  stockReason_SALE_RETURN: ['Sale return', 'مرتجع بيع'],
  stockReason_SALE_CANCEL: ['Sale cancel', 'إلغاء بيع'],
  stockReason_DAMAGED: ['Damage or breakage', 'تلف أو كسر'],
  stockReason_LOSS: ['Shortage or loss', 'نقص أو فقدان'],
  stockReason_FOUND: ['Surplus found on count', 'فائض عند الجرد'],
  stockReason_MANUAL_CORRECTION: ['Manual correction (old)', 'تصحيح يدوي (قديم)'],
  stockReason_OTHER: ['Other (old)', 'أخرى (قديم)'],
  stockReason_MONTHLY_RECONCILIATION: ['Stocktake difference', 'فرق جرد'],
  stockReason_OWNER_WITHDRAWAL: ['Taken by owner', 'سحب المالك'],
  stockReason_OWNER_WITHDRAWAL_UNDO: ['Put back by owner', 'إعادة ما سحبه المالك'],
  stockReason_MANUFACTURING_PRODUCTION: ['Manufacturing production', 'إنتاج تصنيع'],
  stockReason_MANUFACTURING_CONSUMPTION: ['Manufacturing consumption', 'استهلاك تصنيع'],
  stockReason_COST_REVALUATION: ['Cost revaluation', 'إعادة تقييم التكلفة'],
  stockReason_COST_CORRECTION: ['Effect of a correction on the cost', 'أثر تصحيح في التكلفة'],
} satisfies Record<`stockReason_${StockReason}`, Text>);
