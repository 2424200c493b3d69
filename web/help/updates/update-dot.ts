import { Component, inject } from '@angular/core';
import { UpdateCenter } from './update-center.ts';

/** Marks the account button while something new waits in its menu. */
@Component({
  selector: 'app-update-dot',
  template: `
    @if (center.hasDot()) {
      <span></span>
    }
  `,
  styles: `
    span {
      position: absolute;
      inset-block-start: 0.25rem;
      inset-inline-end: 0.375rem;
      inline-size: 0.625rem;
      block-size: 0.625rem;
      border-radius: 50%;
      background: var(--color-warning);
    }
  `,
})
export class UpdateDot {
  protected readonly center = inject(UpdateCenter);
}
