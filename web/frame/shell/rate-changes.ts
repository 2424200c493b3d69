/** A typed rate; null where the field is empty or can't be read. */
export interface RateDraft {
  code: string;
  text: string;
  typed: number | null;
  current: number;
}

/**
 * What has to be saved, in order; null when a rate isn't above zero. The first draft is the main rate. Only it must be
 * there: an extra currency may still be without one.
 */
export function rateChanges(drafts: readonly RateDraft[]): { code: string; rate: number }[] | null {
  const isWrong = ({ text, typed }: RateDraft, index: number): boolean =>
    typed === null ? index === 0 || !!text.trim() : typed <= 0;
  if (drafts.some(isWrong)) return null;
  return drafts.flatMap(({ code, typed, current }) =>
    typed === null || typed === current ? [] : [{ code, rate: typed }],
  );
}
