/** Waits for something that may fail or never end, but not longer than the time given. */
export async function settleWithin(ms: number, work: Promise<unknown>): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = new Promise(resolve => (timer = setTimeout(resolve, ms)));
  await Promise.race([work.catch(() => {}), limit]);
  clearTimeout(timer);
}
