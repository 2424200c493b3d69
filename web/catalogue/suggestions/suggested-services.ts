import { type Language } from '../../../domain/language.ts';
import { normalizeName } from '../../../domain/names.ts';
import { type Category } from '../../../domain/records/category.ts';
import { type ProductRequest } from '../../../domain/records/product.ts';
import { type BilingualText } from '../../core/shop/shop-types.ts';
import { tidyName } from './suggested-products.ts';

export interface SuggestedService {
  readonly key: number;
  readonly selected: boolean;
  readonly name: string;
  readonly price: number | null;
}

/** The services that the shop doesn't have yet, by their name in either language. */
export function suggestServices(
  suggested: readonly { name: BilingualText }[],
  existing: readonly string[],
  language: Language,
): SuggestedService[] {
  const taken = new Set(existing.map(normalizeName));
  return suggested
    .filter(({ name }) => !taken.has(normalizeName(name.ar)) && !taken.has(normalizeName(name.en)))
    .map(({ name }, key) => ({ key, selected: true, name: name[language], price: null }));
}

/** Where services go that belong to no category of their own. */
export const UNCATEGORISED = ['غير مصنف', 'uncategorized', 'uncategorised'] as const;

export const firstUsable = (categories: readonly Category[]): Category | undefined =>
  categories.find(({ name }) => !name.toLowerCase().includes('system'));

export const serviceRequest = ({ name }: SuggestedService, categoryId: number): ProductRequest => ({
  name: tidyName(name),
  categoryId,
  description: '',
  costPrice: 0,
  openingQuantity: 0,
  baseUnit: 'piece',
  packagings: [{ name: 'piece', conversionFactor: 1, isDefault: true }],
  trackStock: false,
});
