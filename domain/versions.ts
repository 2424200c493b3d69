/** -1, 0 or 1 for dotted versions: 1.10 is newer than 1.9, 1.2 equals 1.2.0, and 2.0-beta counts as 2.0. */
export function compareVersions(a: string | null | undefined, b: string | null | undefined): -1 | 0 | 1 {
  const [left, right] = [a, b].map(version =>
    (version ?? '').split('.').map(part => parseInt(part, 10) || 0),
  );
  for (let i = 0; i < Math.max(left.length, right.length); i++) {
    const difference = (left[i] ?? 0) - (right[i] ?? 0);
    if (difference) return difference < 0 ? -1 : 1;
  }
  return 0;
}
