interface Age {
  /** None for "just now". */
  count: number | null;
  text: 'draftAgeJustNow' | 'draftAgeMinutes' | 'draftAgeHours' | 'draftAgeDays';
}

/** How long ago the draft was saved; null when that can't be told. */
export function draftAge(savedAt: string | null, now: Date): Age | null {
  const minutes = Math.floor((now.getTime() - Date.parse(savedAt ?? '')) / 60_000);
  if (!(minutes >= 0)) return null;
  if (minutes < 1) return { count: null, text: 'draftAgeJustNow' };
  if (minutes < 60) return { count: minutes, text: 'draftAgeMinutes' };
  if (minutes < 24 * 60) return { count: Math.floor(minutes / 60), text: 'draftAgeHours' };
  return { count: Math.floor(minutes / 60 / 24), text: 'draftAgeDays' };
}
