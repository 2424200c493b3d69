/** The query of an address, without what is missing or blank. */
export function queryOf(values: object): string {
  const parts = Object.entries(values)
    .map(([key, value]) => [key, String(value ?? '').trim()] as const)
    .filter(([, value]) => value)
    .map(([key, value]) => `${key}=${encodeURIComponent(value)}`);
  return parts.length ? `?${parts.join('&')}` : '';
}
