import { Component, booleanAttribute, computed, input, model } from '@angular/core';
import { isoDate } from '../../../domain/business-day.ts';
import { injectTexts } from '../i18n/translation-service.ts';
import { DateField } from './date-field.ts';
import { type Period, type PeriodName, periodOf } from './period.ts';
import { uiTexts } from './texts.ts';

const dates = { from: 'startDate', to: 'endDate' } as const;
const bounds = { from: 'from', to: 'to' } as const;

export type PeriodChoice = PeriodName | 'custom';

/** Of what is read about one account or product. */
export const accountPeriods: readonly PeriodChoice[] = [
  'today',
  'thisWeek',
  'thisMonth',
  'lastMonth',
  'last30Days',
  'thisYear',
  'allTime',
  'custom',
];

let count = 0;

/**
 * The days that a list or report is about: `<app-period-picker [choices]="['today', 'thisMonth']" [(period)]="period" />`.
 * Two date fields stand beside the choices; where "custom" is one of them they show only for it. A button put inside stands
 * beside the fields, for what loads only when told to. `compact` makes the choices a menu at any width.
 */
@Component({
  selector: 'app-period-picker',
  imports: [DateField],
  template: `
    @if (choices().length) {
      <div class="choices" role="group" [attr.aria-label]="t('period')">
        @for (name of choices(); track name) {
          <button
            type="button"
            class="chip"
            [attr.aria-pressed]="name === active()"
            [disabled]="disabled()"
            (click)="choose(name)"
          >
            {{ t(name === 'custom' ? 'customRange' : name) }}
          </button>
        }
      </div>
      <select
        #list
        [attr.aria-label]="t('period')"
        [disabled]="disabled()"
        (change)="choose($any(list.value))"
      >
        @if (!active()) {
          <option value="" selected disabled>{{ t('customRange') }}</option>
        }
        @for (name of choices(); track name) {
          <option [value]="name" [selected]="name === active()">
            {{ t(name === 'custom' ? 'customRange' : name) }}
          </option>
        }
      </select>
    }
    @if (!offersCustom() || active() === 'custom') {
      <div class="days">
        @for (end of ends; track end) {
          <div class="field">
            <label [for]="id + end">{{ t(labels()[end]) }}</label>
            <app-date-field
              [inputId]="id + end"
              [max]="today()"
              [disabled]="disabled()"
              [value]="period()[end]"
              (valueChange)="move(end, $event)"
            />
          </div>
        }
        <ng-content />
      </div>
    }
  `,
  styles: `
    :host,
    .choices,
    .days {
      display: flex;
      flex-wrap: wrap;
      align-items: end;
      gap: var(--space-3);
    }
    .choices {
      gap: var(--space-2);
    }
    select {
      display: none;
    }
    app-date-field {
      inline-size: 10rem;
    }
    :host(.compact) .choices {
      display: none;
    }
    :host(.compact) select {
      display: block;
    }
    /* Among other filters, each part takes its own place in their rows. */
    @media (width > 700px) {
      :host(.compact),
      :host(.compact) .days {
        display: contents;
      }
      :host(.compact) select {
        inline-size: auto;
      }
    }
    @media (width <= 700px) {
      app-date-field {
        inline-size: auto;
      }
      :host {
        display: grid;
      }
      .choices {
        display: none;
      }
      select {
        display: block;
      }
      .days {
        display: grid;
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }
    }
  `,
  host: { '[class.compact]': 'compact()' },
})
export class PeriodPicker {
  readonly choices = input<readonly PeriodChoice[]>([]);
  readonly period = model.required<Period>();
  /** What was chosen last; only needed where "custom" is a choice. */
  readonly choice = model<PeriodChoice>('custom');
  readonly disabled = input(false);
  readonly compact = input(false, { transform: booleanAttribute });

  protected readonly t = injectTexts(uiTexts);
  protected readonly id = `period-${++count}-`;
  protected readonly ends = ['from', 'to'] as const;
  protected readonly today = () => isoDate(new Date());
  protected readonly offersCustom = computed(() => this.choices().includes('custom'));
  protected readonly labels = computed(() => (this.offersCustom() ? dates : bounds));
  /** Without "custom", the first choice that means just the days given. */
  protected readonly active = computed(() =>
    this.offersCustom() ? this.choice() : this.choices().find(name => this.isGiven(name)),
  );

  protected choose(choice: PeriodChoice): void {
    // Pressed again, a chip no longer narrows the list.
    if (!this.offersCustom() && choice === this.active()) return this.period.set({ from: '', to: '' });
    if (choice !== 'custom') this.period.set(periodOf(choice));
    this.choice.set(choice);
  }

  protected move(end: keyof Period, day: string): void {
    this.period.update(period => ({ ...period, [end]: day }));
  }

  private isGiven(name: PeriodChoice): boolean {
    if (name === 'custom') return false;
    const { from, to } = periodOf(name);
    return from === this.period().from && to === this.period().to;
  }
}
