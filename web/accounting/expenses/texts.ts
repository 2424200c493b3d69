import { defineTexts } from '../../core/i18n/texts.ts';
import { pinTitles } from '../../core/pin/pin-titles.ts';

export const expenseTexts = defineTexts({
  addExpenseType: ['Add type', 'إضافة نوع'],
  cancelExpense: pinTitles.cancelExpense,
  cashOutSubtitle: ['Record cash withdrawn from the drawer', 'تسجيل نقد خرج من الصندوق'],
  confirmExpenseTitle: ['Confirm Expense', 'تأكيد المصروف'],
  deleteExpenseTypeConfirm: [
    'Remove this type from the list? Expenses already recorded under it stay as they are.',
    'هل تريد إزالة هذا النوع من القائمة؟ تبقى المصاريف المسجلة تحته كما هي.',
  ],
  errorSavingExpense: ['Failed to save expense.', 'تعذّر حفظ المصروف.'],
  expenseCancelled: ['Cancelled', 'ملغى'],
  expenseCategory: ['Category', 'نوع المصروف'],
  expenseDate: ['Expense Date', 'تاريخ المصروف'],
  expenseDateLockedByShift: [
    'Close your active shift to record an expense for a previous date.',
    'أغلق ورديتك المفتوحة لتسجيل مصروف بتاريخ سابق.',
  ],
  expenseSaved: ['Expense recorded successfully.', 'تم تسجيل المصروف.'],
  expenseTypeIcon: ['Icon', 'الأيقونة'],
  expenseTypeName: ['Type name', 'اسم النوع'],
  expenseTypeNamePlaceholder: ['e.g. Fuel', 'مثال: وقود'],
  expenseTypeNameRequired: ['Enter a name for the type.', 'أدخل اسماً للنوع.'],
  expenseTypeNameTaken: ['A type with this name already exists.', 'يوجد نوع بهذا الاسم.'],
  expenseTypeNameTooLong: ['The name can be at most 50 characters.', 'أقصى طول للاسم 50 حرفاً.'],
  expenseTypeSaveFailed: ['Could not save the type. Please try again.', 'تعذّر حفظ النوع. حاول مجدداً.'],
  expenseTypesHint: [
    'Add a type your shop needs, such as fuel, food or packaging. It counts as an operating expense in the reports.',
    'أضف نوعاً يحتاجه محلك، كالوقود أو الطعام أو التغليف. يُحتسب في التقارير مصروفاً تشغيلياً.',
  ],
  expenseTypesTitle: ['Expense types', 'أنواع المصاريف'],
  newExpenseType: ['New type', 'نوع جديد'],
  noCashOutToday: ['No cash-out recorded today.', 'لم يُسجَّل اليوم أي مصروف من الصندوق.'],
  payFromTill: pinTitles.payFromTill,
  recentCashOut: ['Recent Cash Out', 'مدفوعات اليوم'],
  recordExpense: ['Record Expense', 'تسجيل مصروف'],
  renameExpenseTypeHint: [
    'Expenses already recorded under this type will show the new name.',
    'ستظهر المصاريف المسجلة تحت هذا النوع بالاسم الجديد.',
  ],
  yourExpenseTypes: ['Your types', 'أنواعك'],
});
