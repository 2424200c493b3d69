import { coreTexts } from '../i18n/core-texts.ts';
import { defineTexts } from '../i18n/texts.ts';

/** What the supervisor PIN is asked for. */
export const pinTitles = defineTexts({
  cancelExpense: ['Cancel Expense', 'إلغاء المصروف'],
  payFromTill: ['Cash Out', 'دفع من الصندوق'],
  pinRequired: coreTexts.pinRequired,
  pinRequiredCancelPayment: ['PIN required to cancel a payment', 'أدخل الرمز لإلغاء الدفعة'],
  pinRequiredCancelPurchase: ['Enter PIN to cancel this purchase', 'أدخل الرمز لإلغاء هذا الاستلام'],
  pinRequiredDeleteCategory: ['Enter PIN to delete this category', 'أدخل الرمز لحذف هذا الصنف'],
  pinRequiredDeleteProduct: ['Enter PIN to delete this product', 'أدخل الرمز لإزالة هذه المادة'],
  pinRequiredEditPurchase: ['Enter PIN to edit this purchase', 'أدخل الرمز لتعديل هذا المشترى'],
  pinRequiredOpeningStockCorrection: [
    'Enter PIN to correct the opening quantity',
    'أدخل الرمز لتصحيح المخزون الافتتاحي',
  ],
  pinRequiredReports: ['Enter PIN to access Reports', 'أدخل الرمز للدخول إلى التقارير'],
  pinRequiredReturnPurchase: [
    'Enter PIN to return items to the supplier',
    'أدخل الرمز لإرجاع مواد إلى المورد',
  ],
  pinRequiredRevealExpected: [
    'Admin PIN required to reveal system quantities',
    'أدخل رمز المشرف لإظهار كميات النظام',
  ],
  pinRequiredSettings: ['Enter PIN to access Settings', 'أدخل الرمز للدخول إلى الإعدادات'],
  pinRequiredStockAdj: ['Enter PIN to adjust stock', 'أدخل الرمز لتسوية المخزون'],
  pinRequiredStocktake: ['Enter PIN to approve stocktake', 'أدخل الرمز لاعتماد الجرد'],
  posEscapeHatch: ['Supervisor PIN Required', 'رمز المشرف مطلوب'],
});

export type PinTitle = keyof typeof pinTitles;
