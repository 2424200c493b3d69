const REPEAT_AFTER = 1400;

/** Tells a code that is read for the first time, or again after a while, from one that is still before the camera. */
export class Repeats {
  private last = { code: '', at: 0 };

  isNew(code: string, now: number): boolean {
    if (code === this.last.code && now - this.last.at < REPEAT_AFTER) return false;
    this.last = { code, at: now };
    return true;
  }
}
