import { NgTemplateOutlet } from '@angular/common';
import { Component, TemplateRef, computed, contentChild, input, output } from '@angular/core';
import { Icon } from '../icon.ts';
import { barLengths } from './shapes.ts';

export interface BarDatum {
  label: string;
  /** Makes the length of the bar. */
  value: number;
  /** What is written for the value; the number itself without it. */
  displayValue?: string;
  /** A CSS colour. */
  color?: string;
  /** A few words more, such as "12 sales". */
  note?: string;
}

/**
 * One bar below the other, so that long names and large sums have room at any width:
 * `<app-svg-bar-chart [bars]="[{ label: 'Rent', value: 90, displayValue: '$90' }]" />`. Read aloud it is a list.
 * With `pickable`, each bar is a button; an `<ng-template let-index>` inside is drawn before each name.
 */
@Component({
  selector: 'app-svg-bar-chart',
  imports: [Icon, NgTemplateOutlet],
  template: `
    <ul role="list">
      @for (bar of renderedBars(); track $index) {
        <li>
          @if (pickable()) {
            <button type="button" class="bar" (click)="picked.emit($index)">
              <ng-container *ngTemplateOutlet="content; context: { bar, index: $index }" />
            </button>
          } @else {
            <div class="bar">
              <ng-container *ngTemplateOutlet="content; context: { bar, index: $index }" />
            </div>
          }
        </li>
      } @empty {
        <li>—</li>
      }
    </ul>
    <ng-template #content let-bar="bar" let-index="index">
      <span class="label">
        @if (mark(); as mark) {
          <ng-container *ngTemplateOutlet="mark; context: { $implicit: index }" />
        }
        <bdi>{{ bar.label }}</bdi>
        @if (pickable()) {
          <svg icon="chevronRight" class="flip"></svg>
        }
      </span>
      <strong class="num">{{ bar.displayValue }}</strong>
      <span class="track" aria-hidden="true">
        <span [style.inline-size.%]="bar.length" [style.background]="bar.color"></span>
      </span>
      @if (bar.note) {
        <small class="muted">{{ bar.note }}</small>
      }
    </ng-template>
  `,
  styleUrl: './bar-chart.css',
})
export class BarChartWidget {
  readonly bars = input<readonly BarDatum[]>([]);
  readonly pickable = input(false);
  /** The number of the bar that was chosen. */
  readonly picked = output<number>();

  protected readonly mark = contentChild(TemplateRef);
  protected readonly renderedBars = computed(() => {
    const lengths = barLengths(this.bars().map(({ value }) => value || 0));
    return this.bars().map((bar, index) => ({
      ...bar,
      displayValue: bar.displayValue ?? String(bar.value || 0),
      length: lengths[index],
    }));
  });
}
