import { type BarcodeType, type Product } from '../../../domain/records/product.ts';
import { unitLabelFor } from '../../../domain/units.ts';
import { type ProductPrefill } from '../shared/product-prefill.ts';
import { BASE_UNITS, PIECE, WEIGHT_UNITS } from '../shared/units.ts';
import { type Level, baseLevel, levelsOf } from './levels.ts';
import { type RecipeRow, emptyRow, rowOf } from './recipe.ts';

/** A service and a salon's goods are kept in a shorter form. */
export type ProductVariant = 'full' | 'service' | 'goods';

/** What the form holds while a product is written. Each change makes a new draft. */
export interface ProductDraft {
  /** The product as it was when the form opened; null for a new one. */
  readonly product: Product | null;
  readonly variant: ProductVariant;
  /** Whether this form shows recipes. A product keeps its recipe in a form that doesn't. */
  readonly showsRecipes: boolean;
  /** Whoever may not see costs types one for a new product, and leaves alone what is on file. */
  readonly hidesCosts?: boolean;

  readonly name: string;
  readonly categoryId: number | null;
  readonly description: string;
  readonly barcode: string;
  readonly barcodeType: BarcodeType;
  readonly baseUnit: string;
  readonly weighed: boolean;
  readonly durationMinutes: number | null;
  /** What cost and prices are held in; null is the base currency. */
  readonly pricingCurrency: string | null;
  /** Of one base unit. */
  readonly costPrice: number | null;
  /** The units it is sold in, the base unit first. */
  readonly levels: readonly Level[];
  readonly expiryDate: string;
  readonly trackStock: boolean;
  readonly canBeIngredient: boolean;

  readonly isRecipe: boolean;
  /** Base units that the amounts of the ingredients make. */
  readonly recipeYield: number | null;
  /** Kept while the product is none that is made of others: the choice may be taken back. */
  readonly ingredients: readonly RecipeRow[];
  readonly makeToStock: boolean;
}

type FormKind = Pick<ProductDraft, 'variant' | 'showsRecipes' | 'hidesCosts'>;

export function newDraft(kind: FormKind, given: ProductPrefill = {}): ProductDraft {
  return {
    ...kind,
    product: null,
    name: given.name ?? '',
    categoryId: given.categoryId ?? null,
    description: '',
    barcode: given.barcode ?? '',
    barcodeType: given.barcode ? 'MANUFACTURER' : 'INTERNAL',
    baseUnit: given.baseUnit || PIECE,
    weighed: false,
    durationMinutes: null,
    pricingCurrency: null,
    costPrice: given.costPrice ?? (kind.variant === 'service' ? 0 : null),
    levels: [baseLevel(given.salePrice ?? null, given.openingQuantity || null)],
    expiryDate: '',
    trackStock: kind.variant !== 'service',
    canBeIngredient: false,
    isRecipe: false,
    recipeYield: 1,
    ingredients: [],
    makeToStock: false,
  };
}

export function draftOf(kind: FormKind, product: Product): ProductDraft {
  const isRecipe = product.recipe || product.ingredients.length > 0;
  return {
    ...kind,
    product,
    name: product.name,
    categoryId: product.category.id,
    description: product.description,
    barcode: product.barcode ?? '',
    barcodeType: product.barcodeType,
    baseUnit: product.baseUnit || PIECE,
    weighed: product.weighed,
    durationMinutes: product.durationMinutes,
    pricingCurrency: product.pricingCurrency,
    costPrice: product.costPrice,
    levels: levelsOf(product),
    expiryDate: product.openingStockCorrectable ? (product.nearestExpiryDate ?? '') : '',
    // Dishes that are made on demand have no stock to track; should they be made to stock later, it is on.
    trackStock: product.trackStock || (isRecipe && !product.makeToStock),
    canBeIngredient: product.canBeIngredient,
    isRecipe,
    recipeYield: product.recipeYield || 1,
    ingredients: product.ingredients.map(rowOf),
    makeToStock: product.makeToStock,
  };
}

/** The draft with some fields changed, and what follows from them. */
export function withFields(draft: ProductDraft, fields: Partial<ProductDraft>): ProductDraft {
  const next = { ...draft, ...fields };
  if (next.weighed && !WEIGHT_UNITS.includes(next.baseUnit)) next.baseUnit = 'kg';
  if (next.isRecipe && !draft.isRecipe && !next.ingredients.length) next.ingredients = [emptyRow];
  return next;
}

export const isService = ({ variant }: ProductDraft): boolean => variant === 'service';
export const isShortForm = ({ variant }: ProductDraft): boolean => variant !== 'full';
/** The recipe is on the form, so its cost is worked out there. */
export const isRecipeMode = (draft: ProductDraft): boolean => draft.showsRecipes && draft.isRecipe;
const isMadeOnDemand = (draft: ProductDraft): boolean => draft.isRecipe && !draft.makeToStock;

/** Whether the cost is on the form. */
export const showsCost = (draft: ProductDraft): boolean =>
  !draft.hidesCosts || (!draft.product && !isRecipeMode(draft));

/** Whether units besides the base unit can be added. */
export const canAddLevel = (draft: ProductDraft): boolean => !isShortForm(draft) && !isMadeOnDemand(draft);

/** Whether the form says how much is on hand: for a new product, or while nothing else has moved its stock. */
export const offersOpeningStock = (draft: ProductDraft): boolean =>
  draft.trackStock && !isMadeOnDemand(draft) && draft.product?.openingStockCorrectable !== false;

/** Stock is valued at a cost and a currency, which from then on change only by an adjustment. */
export const isCurrencyLocked = ({ product }: ProductDraft): boolean =>
  !!product && product.quantityInStock !== 0 && !product.openingStockCorrectable;

export const isCostLocked = (draft: ProductDraft): boolean =>
  isCurrencyLocked(draft) && draft.product!.quantityInStock > 0 && !isRecipeMode(draft);

/** The amounts on the form stand for another currency than those that are stored. */
export const isRepriced = ({ product, pricingCurrency }: ProductDraft): boolean =>
  !!product && product.pricingCurrency !== pricingCurrency;

/** A unit stored under another name, such as "piece", takes the place of its namesake. */
export function baseUnitsFor({ weighed, baseUnit }: ProductDraft): string[] {
  const offered: readonly string[] = weighed ? WEIGHT_UNITS : BASE_UNITS;
  if (offered.includes(baseUnit)) return [...offered];
  const label = unitLabelFor(baseUnit, 'en');
  return [baseUnit, ...offered.filter(unit => unitLabelFor(unit, 'en') !== label)];
}
