import { type OverlayRef } from '@angular/cdk/overlay';
import { ComponentPortal } from '@angular/cdk/portal';
import {
  Component,
  type ComponentRef,
  DOCUMENT,
  ElementRef,
  Injectable,
  Injector,
  afterEveryRender,
  afterRenderEffect,
  inject,
  input,
  output,
} from '@angular/core';
import { openBeside } from '../overlay/open-beside.ts';
import { OverlayStack } from '../overlay/overlay-stack.ts';

/** Between the menu, its field and the edge of the window, in pixels. */
const MARGIN = 16;

@Component({
  selector: 'app-list-options',
  template: `
    @for (option of list().options; track option) {
      <button
        type="button"
        class="menu-item"
        tabindex="-1"
        [attr.aria-selected]="option === chosen()"
        [disabled]="option.disabled"
        (click)="picked.emit(option)"
      >
        <bdi>{{ option.text }}</bdi>
      </button>
    }
  `,
  // Pressing an option must not take the focus out of the list.
  host: { class: 'menu', '(mousedown)': '$event.preventDefault()' },
})
class ListOptions {
  readonly list = input.required<HTMLSelectElement>();
  readonly chosen = input<HTMLOptionElement>();
  readonly picked = output<HTMLOptionElement>();
  /** The list was removed from the page, with the dialog or the row that it stood in. */
  readonly orphaned = output();

  constructor() {
    const menu = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      this.chosen();
      menu.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'nearest' });
    });
    afterEveryRender(() => this.list().isConnected || this.orphaned.emit());
  }
}

/**
 * Opens every `<select>` as a menu of the page, where goods are scanned. While a browser's own list is open, the page gets
 * no keys, and the goods wouldn't be sold. The focus stays on the closed `<select>`, so that arrows, letters and Tab choose
 * as they always do.
 */
@Injectable({ providedIn: 'root' })
export class MenuLists {
  private readonly injector = inject(Injector);
  private readonly stack = inject(OverlayStack);
  private pressed?: HTMLSelectElement;
  /** The list whose menu is open. */
  private list?: HTMLSelectElement;
  private panel?: OverlayRef;
  private menu?: ComponentRef<ListOptions>;
  private whileOpen = new AbortController();
  private leaveStack?: () => void;

  constructor() {
    const document = inject(DOCUMENT);
    document.addEventListener('mousedown', event => this.onMouseDown(event));
    document.addEventListener('click', event => this.onClick(event));
    document.addEventListener('keydown', event => {
      if (event.target instanceof HTMLSelectElement && this.stack.takesScans()) this.onKey(event);
    });
  }

  /** The browser would open its own list now. */
  private onMouseDown(event: MouseEvent): void {
    const { button, target } = event;
    const isMenu = target instanceof HTMLSelectElement && button === 0 && this.stack.takesScans();
    this.pressed = isMenu ? target : undefined;
    if (isMenu) event.preventDefault();
  }

  private onClick(event: MouseEvent): void {
    const list = this.pressed;
    this.pressed = undefined;
    // A press on its label clicks the list, too, but only gives it the focus.
    if (!list || event.target !== list) return;
    // On a tablet nothing may have the focus: the list would open the tablet's own one, too, and a field its keyboard.
    if ((event as PointerEvent).pointerType === 'mouse') list.focus({ preventScroll: true });
    else (document.activeElement as HTMLElement | null)?.blur();
    this.toggle(list);
  }

  /** A space may belong to a name that is being typed. `TypeAhead` has prevented the event then. */
  private onKey(event: KeyboardEvent): void {
    const { key, altKey, target } = event;
    const isOpening = key === ' ' || key === 'Enter' || (altKey && key === 'ArrowDown');
    if (!isOpening || event.defaultPrevented) return;
    event.preventDefault();
    if (!event.repeat) this.toggle(target as HTMLSelectElement);
  }

  private toggle(list: HTMLSelectElement): void {
    const isOpen = list === this.list;
    this.close();
    if (!isOpen) this.open(list);
  }

  private open(list: HTMLSelectElement): void {
    this.list = list;
    this.panel = openBeside(this.injector, list, 'start', list.offsetWidth);
    this.menu = this.panel.attach(new ComponentPortal(ListOptions));
    // If it covered its field, a second press there, meant to close it, would choose something.
    const { top, bottom } = list.getBoundingClientRect();
    const room = Math.max(top, innerHeight - bottom) - MARGIN;
    (this.menu.location.nativeElement as HTMLElement).style.maxBlockSize = `min(24rem, ${room}px)`;
    this.menu.setInput('list', list);
    this.showChosen();
    this.menu.instance.picked.subscribe(option => this.pick(option));
    this.menu.instance.orphaned.subscribe(() => this.close());
    this.panel.outsidePointerEvents().subscribe(({ target }) => target !== list && this.close());
    this.leaveStack = this.stack.add({ isMenu: true, dismiss: () => this.close() });

    this.whileOpen = new AbortController();
    const { signal } = this.whileOpen;
    // Before its form hears them: there, Enter would go on to the next field.
    list.addEventListener('keydown', event => this.onKey(event), { signal });
    list.addEventListener('change', () => this.showChosen(), { signal });
    list.addEventListener('blur', () => this.close(), { signal });
    const menu = this.panel.overlayElement;
    addEventListener('wheel', ({ target }) => menu.contains(target as Node) || this.close(), { signal });
  }

  private showChosen(): void {
    this.menu?.setInput('chosen', this.list?.selectedOptions[0]);
  }

  private pick(option: HTMLOptionElement): void {
    const list = this.list!;
    this.close();
    if (option.selected) return;
    option.selected = true;
    for (const event of ['input', 'change']) list.dispatchEvent(new Event(event, { bubbles: true }));
  }

  private close(): void {
    this.whileOpen.abort();
    this.leaveStack?.();
    this.panel?.dispose();
    this.list = this.panel = this.menu = this.leaveStack = undefined;
  }
}
