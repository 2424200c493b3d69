import { isBarcode } from '../../../domain/barcodes.ts';
import { type ProductDraft, isRecipeMode, offersOpeningStock } from './draft.ts';
import { openingQuantity } from './levels.ts';
import { type ProductFormText } from './texts.ts';

/** A field that can't be saved as it is, by the name that it has in the view. */
export interface Problem {
  readonly field: string;
  /** What the summary calls it; without a name it is left to what stands at the field. */
  readonly name?: ProductFormText;
  /** Which one of several. */
  readonly number?: number;
}

const LONGEST_SERVICE = 600;
const atLeast0 = (value: number | null): boolean => value !== null && value >= 0;
const above0 = (value: number | null): boolean => value !== null && value > 0;

export function problemsOf(draft: ProductDraft): Problem[] {
  const [, ...others] = draft.levels;
  const checks: [isRight: boolean, Problem][] = [
    [!!draft.name.trim(), { field: 'name', name: 'productName' }],
    [draft.categoryId !== null, { field: 'category', name: 'category' }],
    [isRecipeMode(draft) || atLeast0(draft.costPrice), { field: 'cost', name: 'costPrice' }],
    [
      !offersOpeningStock(draft) || atLeast0(openingQuantity(draft)),
      { field: 'opening', name: 'openingQuantity' },
    ],
    [!isRecipeMode(draft) || above0(draft.recipeYield), { field: 'yield', name: 'productRecipeYieldLabel' }],
    ...others.flatMap(({ name, factor, barcode }, index): [boolean, Problem][] => {
      const number = index + 1;
      return [
        [!!name.trim(), { field: `name-${number}`, name: 'packagingNamePlaceholder', number }],
        [above0(factor), { field: `factor-${number}`, name: 'contains', number }],
        [isBarcode(barcode), { field: `barcode-${number}` }],
      ];
    }),
    ...(isRecipeMode(draft) ? draft.ingredients : []).flatMap((row, index): [boolean, Problem][] => {
      const named = { name: 'productRecipeIngredient', number: index + 1 } as const;
      return [
        [row.ingredientProductId !== null, { field: `ingredient-${index}`, ...named }],
        [above0(row.quantity), { field: `amount-${index}`, ...named }],
      ];
    }),
    [isBarcode(draft.barcode), { field: 'barcode-0' }],
    [
      draft.durationMinutes === null ||
        (draft.durationMinutes >= 0 && draft.durationMinutes <= LONGEST_SERVICE),
      { field: 'duration' },
    ],
  ];
  return checks.filter(([isRight]) => !isRight).map(([, problem]) => problem);
}

/** What has to be put right, a line each. */
export function problemSummary(problems: readonly Problem[], t: (key: ProductFormText) => string): string {
  const lines = problems.flatMap(({ name, number, field }) => {
    if (!name) return [];
    if (number === undefined) return [t(name)];
    return /^(name|factor)/.test(field)
      ? [`${t('extraUnit')} #${number} — ${t(name)}`]
      : [`${t(name)} #${number}`];
  });
  const intro = t('pleaseFillAllFields');
  return lines.length ? [`${intro}:`, ...new Set(lines)].join('\n') : intro;
}
