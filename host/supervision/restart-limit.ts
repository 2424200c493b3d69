const ALLOWED = 3;
const WITHIN = 5 * 60_000;

/** Says for each exit whether the backend may start again, so that a backend that can't stay up isn't started forever. */
export function restartLimit(): (now?: number) => boolean {
  let exits: number[] = [];
  return (now = Date.now()) => {
    exits = [...exits.filter(at => now - at < WITHIN), now];
    return exits.length <= ALLOWED;
  };
}
