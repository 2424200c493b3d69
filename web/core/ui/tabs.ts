import { DestroyRef, Directive, ElementRef, afterNextRender, inject } from '@angular/core';

const CHOSEN = '[aria-selected="true"], [aria-current]';

/** Keeps the chosen tab in sight where a row of them is wider than the window. */
@Directive({ selector: '.tabs, [appTabs]' })
export class Tabs {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    const chosen = new MutationObserver(() => this.showChosen());
    // Tabs that load with their page, and their letters, come to their width later.
    const width = new ResizeObserver(() => this.showChosen());
    inject(DestroyRef).onDestroy(() => {
      chosen.disconnect();
      width.disconnect();
    });
    afterNextRender(() => {
      chosen.observe(this.element, { subtree: true, attributeFilter: ['aria-selected', 'aria-current'] });
      width.observe(this.element);
      for (const tab of this.element.children) width.observe(tab);
    });
  }

  /** Sideways only: the page stays where it is. */
  private showChosen(): void {
    const tab = this.element.querySelector(CHOSEN)?.getBoundingClientRect();
    if (!tab) return;
    const row = this.element.getBoundingClientRect();
    this.element.scrollBy({ left: (tab.left + tab.right - row.left - row.right) / 2 });
  }
}
