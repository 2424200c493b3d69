import {
  Component,
  DestroyRef,
  type ElementRef,
  afterNextRender,
  computed,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { Arrangement } from './arrangement.ts';
import { HALL_WIDTH, hallScaleFor } from './hall-geometry.ts';
import { Hall } from './hall.ts';
import { PlanTable } from './plan-table.ts';
import { type TableSeat } from './seats.ts';
import { tableTexts } from './texts.ts';

/** The hall's floor with its tables, as they stand there. */
@Component({
  selector: 'app-hall-plan',
  imports: [Icon, PlanTable],
  templateUrl: './hall-plan.html',
  styleUrl: './hall-plan.css',
})
export class HallPlan {
  protected readonly hall = inject(Hall);
  protected readonly arrangement = inject(Arrangement);
  protected readonly t = injectTexts(tableTexts);
  private readonly view = viewChild.required<ElementRef<HTMLElement>>('view');

  protected readonly floorWidth = HALL_WIDTH;
  protected readonly scale = signal(1);
  protected readonly isUnplaced = computed(() =>
    this.hall.tables().every(({ x, y }) => x === null || y === null),
  );

  constructor() {
    const observer = new ResizeObserver(() => this.measure());
    afterNextRender(() => observer.observe(this.view().nativeElement));
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }

  protected tap(seat: TableSeat): void {
    if (!this.arrangement.isActive()) this.hall.tap(seat);
  }

  private measure(): void {
    const width = this.view().nativeElement.clientWidth;
    const scale = hallScaleFor(width);
    if (width && Math.abs(scale - this.scale()) > 0.001) this.scale.set(scale);
  }
}
