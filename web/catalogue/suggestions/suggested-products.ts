import { type TextValues } from '../../../domain/fill-text.ts';
import { type Language } from '../../../domain/language.ts';
import { normalizeName } from '../../../domain/names.ts';
import { searchKey } from '../../../domain/search-key.ts';
import { type ProductRequest } from '../../../domain/records/product.ts';
import { type BilingualText } from '../../core/shop/shop-types.ts';
import { type StarterProduct } from './starter-catalogue.ts';

/** The units that a suggested product can be sold in. */
export const SELLING_UNITS = ['قطعة', 'kg', 'liter'] as const;

export interface SuggestedProduct {
  readonly key: number;
  readonly cat: BilingualText;
  readonly selected: boolean;
  readonly name: string;
  readonly unit: (typeof SELLING_UNITS)[number];
  /** Also sold in a bigger pack, which holds `packN` units. */
  readonly packOn: boolean;
  readonly packName: string;
  readonly packN: number | null;
  readonly price: number | null;
  readonly packPrice: number | null;
  readonly barcode: string;
  readonly packBarcode: string;
  readonly open: boolean;
  readonly error: string;
}

const otherPack: BilingualText = { ar: 'كرتونة', en: 'Carton' };

/** The goods that the shop doesn't have yet, by their name in either language. */
export function suggestProducts(
  presets: readonly StarterProduct[],
  existing: readonly string[],
  language: Language,
): SuggestedProduct[] {
  const taken = new Set(existing.map(normalizeName));
  return presets
    .filter(({ name }) => !taken.has(normalizeName(name.ar)) && !taken.has(normalizeName(name.en)))
    .map(({ name, cat, pack, unit }, key) => ({
      key,
      cat,
      selected: true,
      name: name[language],
      unit: unit ?? 'قطعة',
      packOn: !!pack,
      packName: (pack ?? otherPack)[language],
      packN: pack?.n ?? null,
      price: null,
      packPrice: null,
      barcode: '',
      packBarcode: '',
      open: false,
      error: '',
    }));
}

export const isChosen = ({ selected, name }: Pick<SuggestedProduct, 'selected' | 'name'>): boolean =>
  selected && name.trim().length >= 2;

export function matches({ name, barcode }: SuggestedProduct, search: string): boolean {
  const wanted = searchKey(search).trim();
  return searchKey(name).includes(wanted) || barcode.includes(wanted);
}

export interface SuggestionGroup {
  cat: BilingualText;
  rows: SuggestedProduct[];
  selected: number;
}

export function groupByCategory(rows: readonly SuggestedProduct[]): SuggestionGroup[] {
  return [...Map.groupBy(rows, row => row.cat.ar).values()].map(group => ({
    cat: group[0]!.cat,
    rows: group,
    selected: group.filter(row => row.selected).length,
  }));
}

const isPackCounted = ({ packN }: SuggestedProduct): boolean => Number(packN) > 1;

export const hasPack = (row: SuggestedProduct): boolean =>
  row.packOn && isPackCounted(row) && row.packName.trim() !== '';

interface Fault {
  text: 'sugProdDupName' | 'sugProdDupBarcode' | 'sugProdPackCountError';
  values?: TextValues;
}

/** What has to be put right before these rows can be created, by their keys. */
export function faultsOf(rows: readonly SuggestedProduct[]): Map<number, Fault> {
  const faults = new Map<number, Fault>();
  const names = new Map<string, number>();
  const codes = new Map<string, number>();

  function claim(owners: Map<string, number>, value: string, key: number, fault: Fault): void {
    const owner = owners.get(value);
    if (owner !== undefined) faults.set(owner, fault).set(key, fault);
    owners.set(value, key);
  }

  for (const row of rows) {
    claim(names, normalizeName(row.name), row.key, { text: 'sugProdDupName' });
    if (row.packOn && !isPackCounted(row)) faults.set(row.key, { text: 'sugProdPackCountError' });
    for (const code of [row.barcode.trim(), row.packOn ? row.packBarcode.trim() : '']) {
      if (code) claim(codes, code, row.key, { text: 'sugProdDupBarcode', values: { code } });
    }
  }
  return faults;
}

export const tidyName = (name: string): string => name.trim().replace(/\s+/g, ' ');

export function productRequest(row: SuggestedProduct, categoryId: number): ProductRequest {
  const barcode = row.barcode.trim() || undefined;
  const unit = { name: row.unit, conversionFactor: 1, isDefault: true, barcode };
  const pack = {
    name: row.packName.trim(),
    conversionFactor: Number(row.packN),
    isDefault: false,
    barcode: row.packBarcode.trim() || undefined,
  };
  return {
    name: tidyName(row.name),
    categoryId,
    description: '',
    costPrice: 0,
    openingQuantity: 0,
    openingPackagingIndex: 0,
    baseUnit: row.unit,
    packagings: hasPack(row) ? [unit, pack] : [unit],
    barcode,
    barcodeType: barcode ? 'MANUFACTURER' : 'INTERNAL',
  };
}
