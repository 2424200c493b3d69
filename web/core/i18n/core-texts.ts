import { defineTexts } from './texts.ts';

/** Texts that every screen may use. */
export const coreTexts = defineTexts({
  add: ['Add', 'إضافة'],
  cancel: ['Cancel', 'إلغاء'],
  close: ['Close', 'إغلاق'],
  confirm: ['Confirm', 'تأكيد'],
  delete: ['Delete', 'حذف'],
  edit: ['Edit', 'تعديل'],
  error: ['Error', 'خطأ'],
  loading: ['Loading', 'جارٍ التحميل'],
  save: ['Save', 'حفظ'],
  search: ['Search', 'بحث'],
  sypNew: ['SYP', 'ل.س'],
});
