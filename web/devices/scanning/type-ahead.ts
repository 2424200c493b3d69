import { type MenuLists } from '../../core/ui/menu-lists.ts';
import { tellOfChange } from '../../core/ui/tell-of-change.ts';
import { scannedCharacter, typedText } from './key-map.ts';

/** In milliseconds. The next key of a scanner comes sooner, as may that of quick fingers. */
const CHOOSE_AFTER = 100;
const FORGET_AFTER = 1000;

/**
 * Chooses an entry of a drop-down by its first letters. The browser does so, too, but at the first key already: if that
 * is a scanner's, goods would be sold by the box. Here it waits until no key follows as fast.
 */
export class TypeAhead {
  private text = '';
  private list?: HTMLSelectElement;
  private typedAt = -Infinity;
  private timer?: ReturnType<typeof setTimeout>;
  private readonly menus?: MenuLists;

  constructor(menus?: MenuLists) {
    this.menus = menus;
  }

  type(event: KeyboardEvent, list: HTMLSelectElement): void {
    if (list !== this.list || event.timeStamp - this.typedAt > FORGET_AFTER) this.text = '';
    this.list = list;
    if (event.key === 'Escape') this.drop();
    // Enter, Tab and the arrows belong to the entry that was just typed.
    else if (this.timer && /^(Enter|Tab|Arrow|Page|Home|End)/.test(event.key)) this.choose(list);
    // Space opens the list, unless it belongs to what is being typed.
    if (!scannedCharacter(event) || (event.key === ' ' && !this.text)) return;
    event.preventDefault();
    this.text += typedText(event).toLowerCase();
    this.typedAt = event.timeStamp;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.choose(list), CHOOSE_AFTER);
  }

  /** What was typed was a scan. */
  drop(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.text = '';
  }

  private choose(list: HTMLSelectElement): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    // The same letter again goes on to the next entry that begins with it.
    const isOneLetter = new Set(this.text).size === 1;
    const beginning = isOneLetter ? this.text[0]! : this.text;
    const menu = this.menus?.isOpen(list) ? this.menus : undefined;
    const from = (menu?.marked?.index ?? list.selectedIndex) + (isOneLetter ? 1 : 0);
    const options = [...list.options];
    const found = [...options.slice(from), ...options.slice(0, from)].find(
      ({ text, disabled }) => !disabled && text.toLowerCase().startsWith(beginning),
    );
    // In an open list, Enter chooses what the letters have only marked.
    if (found && menu) return menu.mark(found);
    if (!found || found.selected) return;
    found.selected = true;
    tellOfChange(list);
  }
}
