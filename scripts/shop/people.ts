import type { Random } from './random.ts';

const firstNames = [
  'أحمد', 'محمد', 'خالد', 'سامر', 'يوسف', 'عمر', 'علي', 'حسن', 'باسل', 'وسيم', 'فادي', 'رامي', 'مازن', 'غسان',
  'سعاد', 'فاطمة', 'ريم', 'هدى', 'نور', 'لينا', 'مريم', 'سلمى', 'رنا', 'عبير', 'ديما', 'هناء', 'سوسن', 'غادة',
]; // prettier-ignore
const familyNames = [
  'الحلبي', 'الحمصي', 'الدمشقي', 'الخطيب', 'النجار', 'الحداد', 'الصباغ', 'العطار', 'القباني', 'المصري', 'الشامي',
  'الأيوبي', 'الجابري', 'الكيالي', 'السمان', 'الخباز', 'البيطار', 'الطحان', 'الرفاعي', 'الزعبي', 'الحسن', 'سليمان',
]; // prettier-ignore
const places = ['الميدان', 'المزة', 'ركن الدين', 'باب توما', 'القصاع', 'كفرسوسة', 'برزة', 'الشعلان'];

export const personOf = (index: number, random: Random) => {
  const first = firstNames[index % firstNames.length]!;
  const family = familyNames[Math.floor(index / firstNames.length) % familyNames.length]!;
  const round = Math.floor(index / (firstNames.length * familyNames.length));
  return {
    name: `${first} ${family}${round ? ` (${round + 1})` : ''}`,
    phoneNumber: `09${String(30_000_000 + index * 13)}`,
    address: `دمشق، ${random.pick(places)}`,
  };
};

export const SUPPLIERS = [
  'شركة الغوطة للمواد الغذائية', 'مؤسسة النور التجارية', 'ألبان الريف', 'مطاحن السنابل', 'مستودع الميدان للمشروبات',
  'شركة قاسيون للمنظفات', 'توابل الشام', 'مخازن الساحل',
]; // prettier-ignore
