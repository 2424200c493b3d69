export const PIECE = 'قطعة';

/** The base units that a product can be kept in, as they are stored. */
export const BASE_UNITS = [
  PIECE,
  'kg',
  'g',
  'liter',
  'ml',
  'box',
  'pack',
  'dozen',
  'meter',
  'م²',
  'yard',
] as const;

/** What label scales weigh in. */
export const WEIGHT_UNITS: readonly string[] = ['kg', 'g'];
