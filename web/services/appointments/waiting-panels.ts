import { Component, inject, input } from '@angular/core';
import { type Appointment } from '../../../domain/records/appointment.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { BarberChoice } from './barber-choice.ts';
import { newBooking } from './booking.ts';
import { SalonDay } from './salon-day.ts';
import { appointmentTexts } from './texts.ts';
import { minutesSince } from './times.ts';
import { VisitWords } from './visit-words.ts';

/** Who waits, and who sits in a chair. */
@Component({
  selector: 'app-waiting-panels',
  imports: [BarberChoice, Icon],
  templateUrl: './waiting-panels.html',
  styleUrl: './waiting-panels.css',
})
export class WaitingPanels {
  /** Only one of them, where there is no room for both. */
  readonly only = input<'queue' | 'chair' | null>(null);

  protected readonly salon = inject(SalonDay);
  protected readonly words = inject(VisitWords);
  protected readonly t = injectTexts(appointmentTexts);

  protected minutesSince(moment: string | null): number {
    return minutesSince(moment, this.salon.now());
  }

  protected asksForBarber(visit: Appointment): boolean {
    return !this.salon.selected() && this.salon.pickingBarberFor()?.id === visit.id;
  }

  protected addWalkIn(): void {
    this.salon.booking.set(newBooking({ walkIn: true, workerId: this.salon.onlyBarber() }));
  }
}
