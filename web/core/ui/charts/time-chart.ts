import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslationService, injectTexts } from '../../i18n/translation-service.ts';
import { DayPipe } from '../day.ts';
import { uiTexts } from '../texts.ts';

interface DayValue {
  /** 2026-12-28 */
  day: string;
  value: number;
  displayValue: string;
  note?: string;
}

const DAY = 86_400_000;
const HEIGHT = 100;
/** With its gap, in pixels. */
const WIDEST_COLUMN = 60;
const timeOf = (day: string): number => Date.parse(`${day}T00:00Z`);

/**
 * A value for each of many days, from the first to the last that has one. A day is read off by pointing at it, or from
 * the table below, which is also what is read aloud: `<app-time-chart [days]="days()" [label]="t('revenue')" />`.
 */
@Component({
  selector: 'app-time-chart',
  imports: [DayPipe],
  templateUrl: './time-chart.html',
  styleUrl: './time-chart.css',
})
export class TimeChart {
  readonly days = input.required<readonly DayValue[]>();
  readonly label = input.required<string>();

  protected readonly t = injectTexts(uiTexts);
  private readonly translation = inject(TranslationService);
  protected readonly height = HEIGHT;
  private readonly pointedAt = signal<DayValue | null>(null);
  protected readonly isListed = signal(false);

  private readonly first = computed(() => timeOf(this.days()[0]!.day));
  protected readonly length = computed(() => (timeOf(this.days().at(-1)!.day) - this.first()) / DAY + 1);
  protected readonly highest = computed(() =>
    this.days().reduce((most, day) => (day.value > most.value ? day : most)),
  );
  /** The day that is written out: the one pointed at, otherwise the best. */
  protected readonly shown = computed(() => this.pointedAt() ?? this.highest());

  /** All columns as one drawing, a unit wide each. Days below 0 have none. */
  protected readonly columns = computed(() => {
    const most = Math.max(this.highest().value, Number.EPSILON);
    return this.days()
      .filter(({ value }) => value > 0)
      .map(
        day => `M${this.placeOf(day)} ${HEIGHT}v${-(day.value / most) * HEIGHT}h${this.width()}V${HEIGHT}z`,
      )
      .join('');
  });
  /** Few columns have gaps between them. */
  protected readonly width = computed(() => (this.length() > 100 ? 1 : 0.8));

  protected readonly widest = computed(() => this.length() * WIDEST_COLUMN);

  protected placeOf({ day }: DayValue): number {
    return (timeOf(day) - this.first()) / DAY;
  }

  protected point({ clientX, currentTarget }: PointerEvent): void {
    const { left, right, width } = (currentTarget as Element).getBoundingClientRect();
    const along = this.translation.language() === 'ar' ? right - clientX : clientX - left;
    const place = Math.floor((along / width) * this.length());
    const distance = (day: DayValue) => Math.abs(this.placeOf(day) - place);
    this.pointedAt.set(this.days().reduce((near, day) => (distance(day) < distance(near) ? day : near)));
  }

  protected leave(): void {
    this.pointedAt.set(null);
  }
}
