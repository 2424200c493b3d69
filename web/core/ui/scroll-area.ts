import { DestroyRef, Directive, ElementRef, afterNextRender, inject } from '@angular/core';

const FOCUSABLE = 'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled';

/** Lets the keyboard scroll an element whose content is longer than it is and holds nothing to tab to. */
@Directive({ selector: '[appScrollArea]' })
export class ScrollArea {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    const observer = new ResizeObserver(() => this.check());
    inject(DestroyRef).onDestroy(() => observer.disconnect());
    afterNextRender(() => {
      observer.observe(this.element);
      for (const child of this.element.children) observer.observe(child);
    });
  }

  private check(): void {
    const { scrollHeight, clientHeight, scrollWidth, clientWidth } = this.element;
    const overflows = scrollHeight > clientHeight + 1 || scrollWidth > clientWidth + 1;
    if (overflows && !this.element.querySelector(FOCUSABLE)) this.element.tabIndex = 0;
    else this.element.removeAttribute('tabindex');
  }
}
