import { Component, input } from '@angular/core';
import { type GymTone } from './standing.ts';

/** How much of something is left or used, as a bar. With a label its numbers stand over it. */
@Component({
  selector: 'app-meter',
  template: `
    @if (label()) {
      <span class="row">
        <span class="grow muted small">{{ label() }}</span>
        <strong [class]="tone()"
          ><span class="num">{{ part() }}</span> / <span class="num">{{ whole() }}</span></strong
        >
      </span>
    }
    <span class="track"><span [class]="tone()" [style.inline-size.%]="percent()"></span></span>
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-1);
      min-inline-size: 4rem;
    }
    .track {
      block-size: 6px;
      border-radius: 3px;
      background: var(--surface-sunken);
      overflow: hidden;
    }
    .track > span {
      display: block;
      block-size: 100%;
      background: currentcolor;
    }
    .success {
      color: var(--success);
    }
    .warning {
      color: var(--warning);
    }
    .danger {
      color: var(--danger);
    }
    .info {
      color: var(--info);
    }
  `,
})
export class Meter {
  readonly percent = input.required<number>();
  readonly tone = input.required<GymTone>();
  readonly label = input('');
  readonly part = input(0);
  readonly whole = input(0);
}
