import { Component, input } from '@angular/core';
import { LucideCircleCheck } from '@lucide/angular';

/** Shown for a moment after the money was recorded. */
@Component({
  selector: 'app-movement-recorded',
  imports: [LucideCircleCheck],
  template: `<svg lucideCircleCheck></svg><strong>{{ text() }}</strong>`,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: var(--space-3);
      padding-block: var(--space-6);
      color: var(--success);
      font-size: var(--text-lg);
    }
    svg {
      inline-size: 3.5rem;
      block-size: 3.5rem;
    }
  `,
  host: { role: 'status' },
})
export class Recorded {
  readonly text = input.required<string>();
}
