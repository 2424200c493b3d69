const piece = ['piece', 'قطعة'] as const;

/** The units that users pick from, each with its English and Arabic label. */
export const UNIT_LABELS: Readonly<Record<string, readonly [en: string, ar: string]>> = {
  piece,
  قطعة: piece,
  unit: ['unit', 'وحدة'],
  kg: ['kg', 'كغ'],
  g: ['g', 'غ'],
  liter: ['liter', 'لتر'],
  ml: ['ml', 'مل'],
  box: ['box', 'علبة'],
  pack: ['pack', 'عبوة'],
  dozen: ['dozen', 'دزينة'],
  meter: ['meter', 'متر'],
  cm: ['cm', 'سم'],
  'م²': ['m²', 'م²'],
  yard: ['yard', 'ياردة'],
};

/** A unit's label in a language; a unit that isn't in the table is shown as it was typed. */
export function unitLabelFor(unit: string | null | undefined, language: string): string {
  const key = (unit ?? '').trim();
  const found = [key, key.toLowerCase()].find(name => Object.hasOwn(UNIT_LABELS, name));
  const labels = found && UNIT_LABELS[found];
  return labels ? labels[language === 'ar' ? 1 : 0] : (unit ?? '');
}
