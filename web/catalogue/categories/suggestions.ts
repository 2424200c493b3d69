import { type Language } from '../../../domain/language.ts';
import { normalizeName } from '../../../domain/names.ts';
import type { Category } from '../../../domain/records/category.ts';
import type { ShopTypePreset } from '../../core/shop/shop-types.ts';

export interface SuggestionRow {
  name: string;
  selected: boolean;
}

interface Suggestions {
  rows: SuggestionRow[];
  /** How many of the preset's categories the shop has already, in either language. */
  skipped: number;
}

export function suggestCategories(
  preset: ShopTypePreset,
  existing: readonly Category[],
  language: Language,
): Suggestions {
  const taken = new Set(existing.map(category => normalizeName(category.name)));
  const missing = preset.categories.filter(
    ({ ar, en }) => !taken.has(normalizeName(ar)) && !taken.has(normalizeName(en)),
  );
  return {
    rows: missing.map(category => ({ name: category[language], selected: true })),
    skipped: preset.categories.length - missing.length,
  };
}

/** The names to create: selected, long enough, and neither existing nor named twice. */
export function namesToCreate(rows: readonly SuggestionRow[], existing: readonly Category[]): string[] {
  const taken = new Set(existing.map(category => normalizeName(category.name)));
  const names: string[] = [];
  for (const row of rows) {
    const name = row.name.trim().replace(/\s+/g, ' ');
    if (!row.selected || name.length < 2 || taken.has(normalizeName(name))) continue;
    taken.add(normalizeName(name));
    names.push(name);
  }
  return names;
}
