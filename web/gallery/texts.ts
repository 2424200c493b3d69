import { defineTexts } from '../core/i18n/texts.ts';

export const galleryTexts = defineTexts({
  active: ['Active', 'نشط'],
  allowDebt: ['May buy on credit', 'يُسمح له بالشراء بالدين'],
  amountDue: ['Amount due', 'المبلغ المستحق'],
  askDanger: ['Ask before deleting', 'السؤال قبل الحذف'],
  changePrices: ['Change prices', 'تغيير الأسعار'],
  connectionLost: [
    'No connection. Sales are kept and sent later.',
    'لا يوجد اتصال. تُحفظ المبيعات وتُرسل لاحقاً.',
  ],
  deleteText: [
    'It disappears from all lists. Past sales keep it.',
    'تختفي من كل القوائم، وتبقى المبيعات السابقة كما هي.',
  ],
  deleteTitle: ['Delete “{name}”?', 'حذف «{name}»؟'],
  drinks: ['Drinks', 'مشروبات'],
  emptyText: ['Add the first one, or import a list.', 'أضف أول مادة أو استورد قائمة جاهزة.'],
  emptyTitle: ['No products yet', 'لا توجد مواد بعد'],
  fail: ['Let loading fail', 'إفشال التحميل'],
  failed: ['The server did not answer.\nTry again in a moment.', 'لم يستجب الخادم.\nحاول مجدداً بعد لحظات.'],
  food: ['Food', 'أغذية'],
  help: [
    'Products are what you sell. Each has a price, a unit and a stock.',
    'المواد هي ما تبيعه. لكل مادة سعر ووحدة ومخزون.',
  ],
  import: ['Import a list', 'استيراد قائمة'],
  nameMissing: ['Enter a name.', 'أدخل الاسم.'],
  pay: ['Take payment', 'تحصيل المبلغ'],
  phone: ['Phone number', 'رقم الهاتف'],
  phoneHint: ['For messages about debts', 'لرسائل التذكير بالديون'],
  productsText: ['312 products in 14 categories', 'المواد: 312 · الأصناف: 14'],
  saved: ['The product was saved.', 'حُفظت المادة.'],
});
