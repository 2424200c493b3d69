import { Component, ElementRef, afterNextRender, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { type Appointment } from '../../../domain/records/appointment.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { SalonDay } from './salon-day.ts';
import { appointmentTexts } from './texts.ts';

/** Asks who takes a visit that can start. */
@Component({
  selector: 'app-barber-choice',
  imports: [RouterLink],
  template: `
    <strong>{{ t('apWhichBarber') }}</strong>
    <div class="chips">
      @for (barber of salon.barbers(); track barber.id) {
        <button
          type="button"
          class="chip"
          [class.busy]="barber.busy"
          [disabled]="salon.busy()"
          (click)="salon.setStatus(visit(), 'IN_SERVICE', barber.id)"
        >
          <bdi>{{ barber.name }}</bdi>
          @if (barber.busy) {
            · {{ t('apBusy') }}
          }
        </button>
      } @empty {
        <a class="button small" routerLink="/workers">{{ t('apGoToWorkers') }}</a>
      }
    </div>
  `,
  styles: `
    :host {
      scroll-margin: var(--space-4);
      display: grid;
      gap: var(--space-2);
    }
    .chips {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
    }
    .chip {
      max-inline-size: 100%;
      white-space: normal;
      text-align: start;
    }
    .busy {
      border-style: dashed;
      color: var(--ink-muted);
    }
  `,
})
export class BarberChoice {
  readonly visit = input.required<Appointment>();
  protected readonly salon = inject(SalonDay);
  protected readonly t = injectTexts(appointmentTexts);

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // On a phone the question may open below the screen.
    afterNextRender(() => element.scrollIntoView({ block: 'nearest' }));
  }
}
