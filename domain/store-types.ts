/** The kinds of shop that the screens know, in the order in which they are offered. */
const STORE_TYPES = [
  'supermarket',
  'electronics',
  'ceramic',
  'clothing',
  'pharmacy',
  'cafe',
  'restaurant',
  'wholesale',
  'gym',
  'barber',
  'nutsdairy',
  'hardware',
  'bookstore',
  'packaging',
  'variety',
  'tobacco',
  'general',
] as const;

export type StoreType = (typeof STORE_TYPES)[number];

const aliases: Readonly<Record<string, StoreType>> = {
  grocery: 'supermarket',
  mobile: 'electronics',
  fastfood: 'restaurant',
};

/** The kind of shop that a configured text means; "general" for anything unknown. */
export function normalizeStoreType(storeType: string | null | undefined): StoreType {
  const key = (storeType ?? '').trim().toLowerCase();
  const known = Object.hasOwn(aliases, key) ? aliases[key] : key;
  return STORE_TYPES.find(type => type === known) ?? 'general';
}
