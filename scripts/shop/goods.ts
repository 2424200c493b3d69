import type { ProductRequest } from '../../domain/records/product.ts';
import { starterCatalogue } from '../../web/catalogue/suggestions/starter-catalogue.ts';
import type { Random } from './random.ts';

export interface Goods {
  category: string;
  request: ProductRequest;
  /** What one base unit sells for. */
  price: number;
}

const brands = [
  'الشام', 'الغوطة', 'قاسيون', 'الياسمين', 'الفرات', 'العاصي', 'البادية', 'الزيتونة', 'النخبة', 'السنابل',
  'المزرعة', 'الضيعة', 'الميدان', 'الريف', 'النوّار', 'السهل', 'الوادي', 'المرجان', 'البيدر', 'الواحة',
  'القلعة', 'الساحل', 'البستان', 'الندى', 'الورد', 'الهلال', 'الأصيل', 'السلطان', 'الكرمة', 'الربيع',
]; // prettier-ignore

/** What goods of a category sell for, in pounds a piece or a kilogram. */
const prices: Readonly<Record<string, readonly [low: number, high: number]>> = {
  Staples: [60, 900],
  'Canned Food': [70, 350],
  Drinks: [35, 300],
  'Dairy & Cheese': [80, 900],
  'Sweets & Candy': [15, 250],
  Spices: [40, 300],
  Tobacco: [120, 450],
};

/** As many different groceries as asked for: the usual ones first, then the same of ever more brands. */
export function groceries(count: number, random: Random): Goods[] {
  return Array.from({ length: count }, (_, index) => {
    const round = Math.floor(index / starterCatalogue.length);
    const item = starterCatalogue[index % starterCatalogue.length]!;
    const brand = round ? ` ${brands[(round - 1) % brands.length]}` : '';
    const edition = round > brands.length ? ` ${Math.ceil(round / brands.length)}` : '';
    const price = Math.round(random.between(...(prices[item.cat.en] ?? [50, 400])) / 5) * 5;
    return {
      category: item.cat.ar,
      price,
      request: toRequest(item, `${item.name.ar}${brand}${edition}`, index, price),
    };
  });
}

function toRequest(
  { unit, pack }: (typeof starterCatalogue)[number],
  name: string,
  index: number,
  price: number,
): ProductRequest {
  const barcode = unit ? String(1000 + index) : `621${String(1_000_000_000 + index * 7)}`;
  const baseUnit = unit ?? 'قطعة';
  return {
    name,
    baseUnit,
    barcode,
    barcodeType: 'MANUFACTURER',
    weighed: !!unit,
    costPrice: Math.round(price * 0.82),
    packagings: [
      { name: baseUnit, conversionFactor: 1, isDefault: true, barcode },
      ...(pack ? [{ name: pack.ar, conversionFactor: pack.n, isDefault: false }] : []),
    ],
  };
}
