import { Component, input } from '@angular/core';
import { Icon } from './icon.ts';

@Component({
  selector: 'app-page-help-banner',
  imports: [Icon],
  template: `<svg icon="lightbulb"></svg> {{ text() }}`,
  styles: `
    :host {
      display: flex;
      gap: var(--space-2);
      color: var(--ink-muted);
      font-size: var(--text-sm);
    }
    svg {
      margin-block-start: 0.15em;
      color: var(--warning);
    }
  `,
})
export class PageHelpBannerWidget {
  readonly text = input.required<string>();
}
