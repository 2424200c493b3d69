/** How names are compared: two names are the same when they differ only in blanks at the ends, runs of blanks or case. */
export const normalizeName = (name: string | null | undefined): string =>
  (name ?? '').trim().replace(/\s+/g, ' ').toLowerCase();
