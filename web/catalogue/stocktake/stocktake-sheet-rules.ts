import { type StocktakeSheetRow } from '../../printing/shared/stocktake-sheet.ts';

interface SheetSource {
  name?: unknown;
  barcode?: unknown;
  baseUnit?: unknown;
  systemQty?: unknown;
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

function quantityOf(value: unknown): string {
  const quantity = Number(value);
  return Number.isFinite(quantity) ? String(Math.round(quantity * 1000) / 1000) : '0';
}

export const buildSheetRows = (
  rows: readonly SheetSource[],
  options?: { includeSystemQty: boolean },
): StocktakeSheetRow[] =>
  Array.isArray(rows)
    ? rows.map((row, index) => ({
        no: index + 1,
        name: textOf(row.name),
        barcode: textOf(row.barcode).trim(),
        unit: textOf(row.baseUnit),
        systemQty: options?.includeSystemQty === true ? quantityOf(row.systemQty) : null,
      }))
    : [];

/** Says what the rows of a sheet were chosen by. */
export function sheetFilterCaption(
  filter: { categoryName?: string | null; searchTerm: string; changedOnly: boolean },
  labels: { allProducts: string; category: string; search: string; changedOnly: string },
): string {
  const [category, search] = [filter.categoryName?.trim(), filter.searchTerm.trim()];
  const parts = [
    category && `${labels.category}: ${category}`,
    search && `${labels.search}: ${search}`,
    filter.changedOnly && labels.changedOnly,
  ].filter(Boolean);
  return parts.join(' · ') || labels.allProducts;
}

/** Whoever has revealed the quantities on the screen needs no second PIN for paper. */
export function systemQtyToggleDecision(
  checked: boolean,
  isAdmin: boolean,
  revealed: boolean,
): 'off' | 'on' | 'ask-pin' {
  if (!checked || !isAdmin) return 'off';
  return revealed ? 'on' : 'ask-pin';
}
