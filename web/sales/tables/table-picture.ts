import { Component, computed, input } from '@angular/core';
import { type TableShape } from '../../../domain/records/table-order.ts';
import { Icon } from '../../core/ui/icon.ts';
import { FOOTPRINT_PADDING } from './hall-geometry.ts';
import { tableDrawing } from './table-drawing.ts';

/** A table with its chairs from above; its number stays upright. The colours are those of `--table` around it. */
@Component({
  selector: 'app-table-picture',
  imports: [Icon],
  template: `
    @let table = drawing();
    <svg
      aria-hidden="true"
      [attr.width]="table.width + 2 * padding"
      [attr.height]="table.height + 2 * padding"
      [attr.viewBox]="view()"
      [style.rotate.deg]="rotation()"
      [style.max-inline-size]="rotation() ? 'none' : null"
    >
      @for (chair of table.chairs; track $index) {
        <rect
          class="chair"
          rx="4"
          [attr.width]="chair.w"
          [attr.height]="chair.h"
          [attr.x]="-chair.w / 2"
          [attr.y]="-chair.h / 2"
          [attr.transform]="'translate(' + chair.x + ' ' + chair.y + ') rotate(' + chair.rot + ')'"
        />
      }
      <rect
        [attr.width]="table.width"
        [attr.height]="table.height"
        [attr.rx]="shape() === 'ROUND' ? table.width / 2 : 12"
      />
    </svg>
    <span class="num">
      {{ label() }}
      @if (isLocked()) {
        <svg icon="lock"></svg>
      }
    </span>
  `,
  styles: `
    :host {
      display: inline-grid;
      flex: none;
      place-items: center;
      color: var(--table, var(--ink-muted));

      > * {
        grid-area: 1 / 1;
      }

      > svg {
        fill: white;
        fill: color-mix(in oklab, currentcolor 14%, white);
        stroke: currentcolor;
        stroke-width: 1.5;
      }
    }

    .chair {
      fill: silver;
      fill: color-mix(in oklab, currentcolor 38%, white);
      stroke: none;
    }

    span {
      position: relative;
      display: inline-grid;
      justify-items: center;
      font-size: var(--text-lg);
      font-weight: 600;
      line-height: 1.1;

      > svg {
        font-size: 0.8em;
      }
    }
  `,
})
export class TablePicture {
  readonly seats = input.required<number>();
  readonly shape = input.required<TableShape>();
  readonly label = input('');
  readonly rotation = input(0);
  readonly isLocked = input(false);

  protected readonly padding = FOOTPRINT_PADDING;
  protected readonly drawing = computed(() => tableDrawing(this.seats(), this.shape()));
  protected readonly view = computed(() => {
    const { width, height } = this.drawing();
    return [-this.padding, -this.padding, width + 2 * this.padding, height + 2 * this.padding].join(' ');
  });
}
