import { latinDigits } from '../../../domain/digits.ts';
import { type KeyPress, scannedCharacter, typedText } from './key-map.ts';

/**
 * Where the keys go. `text`: a field that a scanner may type into, so its keys are left alone. `number`: an amount,
 * where a code must never stay. `none`: no field at all.
 */
export type Focus = 'none' | 'number' | 'text';

/** What to do about a key press. */
export interface Verdict {
  /** The key began a burst. */
  begins?: boolean;
  /** Keep the key from the page. */
  swallow?: boolean;
  /** What of the burst has reached a field doesn't belong there. */
  retract?: boolean;
  /** A code was scanned. */
  code?: string;
}

const MODIFIERS = ['Shift', 'Control', 'Alt', 'Meta', 'CapsLock', 'Tab', 'Escape'];

/** The longest gap within one burst, and below which a gap is fast. Milliseconds. */
const LONGEST_GAP = 150;
/** On a numeric keypad fingers roll, and one key may type "00": of a few gaps in a row, one is still a hand's. */
const FAST_GAP = { none: 80, number: 35, text: 80 };
/** So many characters in a row, all fast, are a scanner's; in an amount it takes more to be sure. */
const SURE_AFTER = { none: 2, number: 6, text: Infinity };
const SHORTEST_CODE = 3;
/** Enter, or a pause, after so many characters makes a code even of a slow burst. */
const LONG_CODE = 8;
/** No amount is that long. */
const LONG_NUMBER = /\d{12}/;
const PAUSE_AFTER_CODE = 300;
const FORGET_AFTER = 1000;
const TRAILING_ENTER_WITHIN = 250;

const NOTHING = { typed: '', code: '' };

/** Tells the fast key presses of a scanner from a human's. Times are in milliseconds on a clock that never jumps. */
export class KeyBurst {
  private readonly isKnownCode: (code: string) => boolean;
  private code = '';
  /** What the same keys typed under the active layout. */
  private typed = '';
  private lastAt = 0;
  private fastGaps = 0;
  private isScan = false;
  private focus: Focus = 'none';
  /** Where it began. */
  private field: unknown;
  private swallowEnterUntil = 0;
  private lastText = NOTHING;

  constructor(isKnownCode: (code: string) => boolean = () => false) {
    this.isKnownCode = isKnownCode;
  }

  /** How long a silence after the last character ends the burst; 0 when there is none. */
  get endsAfter(): number {
    if (!this.code) return 0;
    return this.isCodeWithoutEnter() ? PAUSE_AFTER_CODE : FORGET_AFTER;
  }

  /** The code of the last burst into a text field, if it typed this text, or the end of it. */
  codeBehind(text: string): string | null {
    const { typed, code } = this.lastText;
    return code.length >= SHORTEST_CODE && latinDigits(text).endsWith(latinDigits(typed)) ? code : null;
  }

  /** `field` is the one that a text would go into. */
  press(press: KeyPress, focus: Focus, now: number, field?: unknown): Verdict {
    if (press.key === 'Tab') this.moveOn();
    if (!press.key || MODIFIERS.includes(press.key)) return {};
    // A shortcut led away while the scanner sent its code: no hand goes on so soon.
    if (focus === 'text' && field && field !== this.field && this.isAllFast(now, FAST_GAP.text))
      focus = 'none';
    if (press.key === 'Enter') return this.enter(focus, now);
    // Only hands correct themselves.
    if (press.key === 'Backspace') this.clear();
    const character = scannedCharacter(press);
    if (!character) return {};
    const verdict = this.character(character, typedText(press), focus, now);
    if (verdict.begins) this.field = field;
    return verdict;
  }

  /** A hand went on to another field: what it typed there is no more of the same. */
  moveOn(): void {
    if (!this.isCodeWithoutEnter()) this.clear();
  }

  /** The silence after the last character. */
  pause(now: number): Verdict {
    const isCode = this.isCodeWithoutEnter();
    if (isCode) this.swallowEnterUntil = now + TRAILING_ENTER_WITHIN;
    return this.end(isCode);
  }

  clear(): void {
    this.code = this.typed = '';
    this.fastGaps = 0;
    this.isScan = false;
  }

  private character(character: string, typed: string, focus: Focus, now: number): Verdict {
    const gap = now - this.lastAt;
    if (gap > LONGEST_GAP) this.clear();
    // A burst goes on where it began: the focus may move under a scanner's keys. Only a text field had let them pass.
    const leavesText = !!this.code && this.focus === 'text' && focus !== 'text';
    if (!this.code || leavesText) this.focus = focus;
    if (this.code) this.fastGaps = gap < FAST_GAP[this.focus] ? this.fastGaps + 1 : 0;
    this.lastAt = now;

    this.code += character;
    this.typed += typed;
    if (this.isScan) return { swallow: true };
    this.isScan = this.fastGaps >= SURE_AFTER[this.focus] - 1;
    return this.isScan ? { swallow: true, retract: true } : { begins: this.code.length === 1 };
  }

  private enter(focus: Focus, now: number): Verdict {
    if (!this.code) {
      const isTrailing = now < this.swallowEnterUntil;
      this.swallowEnterUntil = 0;
      return { swallow: isTrailing };
    }
    if (this.focus === 'text') {
      // A dialog that has opened meanwhile would take the Enter for its own.
      if (focus !== 'text' && this.isAllFast(now, FAST_GAP.text))
        return this.end(this.code.length >= SHORTEST_CODE);
      // The field handles its own Enter, and may ask for the code behind its text.
      const isAllFast = this.fastGaps === this.code.length - 1;
      this.lastText = isAllFast ? { typed: this.typed, code: this.code } : NOTHING;
      this.clear();
      return {};
    }
    return this.end(this.isCodeAtEnter(now));
  }

  private isCodeAtEnter(now: number): boolean {
    if (this.code.length < SHORTEST_CODE) return false;
    if (this.focus === 'none' || this.isCodeWithoutEnter()) return true;
    const isKnown = this.code.length >= LONG_CODE && this.isKnownCode(this.code);
    return this.isAllFast(now) || isKnown || /[a-z]/i.test(this.code);
  }

  private isAllFast(now: number, within = FAST_GAP.number): boolean {
    return this.fastGaps === this.code.length - 1 && now - this.lastAt < within;
  }

  private isCodeWithoutEnter(): boolean {
    if (this.focus === 'text' || this.code.length < SHORTEST_CODE) return false;
    if (this.isScan) return true;
    return this.focus === 'none' ? this.code.length >= LONG_CODE : LONG_NUMBER.test(this.code);
  }

  private end(isCode: boolean): Verdict {
    const { code, isScan } = this;
    this.clear();
    return isCode ? { swallow: true, code, retract: !isScan } : {};
  }
}
