import { Component, computed, input } from '@angular/core';
import { type DonutSlice, donutArcs } from './shapes.ts';

export { type DonutSlice };

/** Shares of a whole: `<app-svg-donut-chart [slices]="[{ label: 'Rana', value: 60, color: 'var(--accent)' }]" />`. */
@Component({
  selector: 'app-svg-donut-chart',
  template: `
    @if (arcs().length) {
      <svg viewBox="0 0 160 160" aria-hidden="true">
        <circle cx="80" cy="80" r="60" stroke="var(--border-color-soft)" />
        @for (arc of arcs(); track $index) {
          <circle
            cx="80"
            cy="80"
            r="60"
            transform="rotate(-90 80 80)"
            [attr.stroke]="arc.color"
            [attr.stroke-dasharray]="arc.dashArray"
            [attr.stroke-dashoffset]="arc.dashOffset"
          />
        }
      </svg>
      <ul role="list">
        @for (arc of arcs(); track $index) {
          <li>
            <span class="swatch" aria-hidden="true" [style.background]="arc.color"></span>
            <bdi>{{ arc.label }}</bdi>
            <strong class="num">{{ arc.percentage }}%</strong>
          </li>
        }
      </ul>
    } @else {
      —
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-5);
    }
    svg {
      flex: none;
      inline-size: 160px;
      block-size: 160px;
      fill: none;
      stroke-width: 20;
    }
    ul {
      display: grid;
      flex: 1 1 10rem;
      gap: var(--space-2);
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr) auto;
      gap: var(--space-2);
      align-items: baseline;
      overflow-wrap: anywhere;
    }
    .swatch {
      inline-size: 0.7rem;
      block-size: 0.7rem;
      border-radius: 50%;
    }
  `,
})
export class DonutChartWidget {
  readonly slices = input<readonly DonutSlice[]>([]);
  protected readonly arcs = computed(() => donutArcs(this.slices()));
}
