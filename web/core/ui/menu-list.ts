import { type OverlayRef } from '@angular/cdk/overlay';
import { ComponentPortal } from '@angular/cdk/portal';
import {
  Component,
  type ComponentRef,
  DestroyRef,
  Directive,
  ElementRef,
  Injector,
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

  constructor() {
    const menu = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      this.chosen();
      menu.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'nearest' });
    });
  }
}

/**
 * `<select appMenuList>`, where goods are scanned. While a browser's own list is open, the page gets no keys, and the goods
 * wouldn't be sold. This one opens as a menu of the page. The focus stays on the closed `<select>`, so that arrows, letters
 * and Tab choose as they always do.
 */
@Directive({
  selector: 'select[appMenuList]',
  host: {
    '(mousedown)': 'onMouseDown($event)',
    '(click)': 'onClick($event)',
    '(keydown.space)': 'toggle($event)',
    '(keydown.enter)': 'toggle($event)',
    '(keydown.alt.arrowdown)': 'toggle($event)',
    '(change)': 'showChosen()',
    '(blur)': 'close()',
  },
})
export class MenuList {
  private readonly list = inject<ElementRef<HTMLSelectElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly stack = inject(OverlayStack);
  private panel?: OverlayRef;
  private menu?: ComponentRef<ListOptions>;
  private leaveStack?: () => void;
  private isPressed = false;
  private readonly closeOutside = ({ target }: Event) => {
    if (target !== this.list && !this.panel?.overlayElement.contains(target as Node)) this.close();
  };

  constructor() {
    inject(DestroyRef).onDestroy(() => this.close());
  }

  /** The browser would open its own list now. */
  protected onMouseDown(event: MouseEvent): void {
    this.isPressed = event.button === 0;
    if (this.isPressed) event.preventDefault();
  }

  protected onClick(event: MouseEvent): void {
    // A press on its label clicks the list, too, but only gives it the focus.
    if (!this.isPressed) return;
    this.isPressed = false;
    // On a tablet nothing may have the focus: the list would open the tablet's own one, too, and a field its keyboard.
    if ((event as PointerEvent).pointerType === 'mouse') this.list.focus({ preventScroll: true });
    else (document.activeElement as HTMLElement | null)?.blur();
    this.toggle(event);
  }

  /** Not at a space within a name that is typed to choose it: `TypeAhead` has taken that already. */
  protected toggle(event: Event): void {
    if (event.defaultPrevented) return;
    event.preventDefault();
    if ((event as KeyboardEvent).repeat) return;
    if (this.panel) this.close();
    else this.open();
  }

  private open(): void {
    this.panel = openBeside(this.injector, this.list, 'start', this.list.offsetWidth);
    this.menu = this.panel.attach(new ComponentPortal(ListOptions));
    // Over its own field, a second press, meant to close it, would choose something.
    const { top, bottom } = this.list.getBoundingClientRect();
    const room = Math.max(top, innerHeight - bottom) - MARGIN;
    (this.menu.location.nativeElement as HTMLElement).style.maxBlockSize = `min(24rem, ${room}px)`;
    this.menu.setInput('list', this.list);
    this.showChosen();
    this.menu.instance.picked.subscribe(option => this.pick(option));
    this.leaveStack = this.stack.add({ isMenu: true, dismiss: () => this.close() });
    for (const event of ['pointerdown', 'wheel'])
      addEventListener(event, this.closeOutside, { capture: true });
  }

  protected showChosen(): void {
    this.menu?.setInput('chosen', this.list.selectedOptions[0]);
  }

  private pick(option: HTMLOptionElement): void {
    this.close();
    if (option.selected) return;
    option.selected = true;
    this.list.dispatchEvent(new Event('change', { bubbles: true }));
  }

  protected close(): void {
    for (const event of ['pointerdown', 'wheel'])
      removeEventListener(event, this.closeOutside, { capture: true });
    this.leaveStack?.();
    this.panel?.dispose();
    this.panel = this.menu = undefined;
  }
}
