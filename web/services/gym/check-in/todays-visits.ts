import { Component, computed, input, output, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { type CheckInEntry } from '../../../../domain/records/subscription.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { DayPipe } from '../../../core/ui/day.ts';
import { Avatar } from '../avatar.ts';
import { resultTone } from '../standing.ts';
import { deskTexts } from './texts.ts';

export const isInside = ({ admitted, checkedOutAt }: CheckInEntry): boolean => admitted && !checkedOutAt;

/** Who came today, and who is still there. */
@Component({
  selector: 'app-todays-visits',
  imports: [Avatar, DayPipe, RouterLink],
  templateUrl: './todays-visits.html',
  styleUrl: '../visitor-list.css',
  styles: ':host { --longest: 40rem; }',
  host: { class: 'card stack' },
})
export class TodaysVisits {
  readonly visits = input.required<readonly CheckInEntry[]>();
  readonly left = output<CheckInEntry>();

  protected readonly t = injectTexts(deskTexts);
  protected readonly resultTone = resultTone;
  protected readonly isInside = isInside;
  protected readonly showsInside = signal(false);
  protected readonly inside = computed(() => this.visits().filter(isInside));
  protected readonly shown = computed(() => (this.showsInside() ? this.inside() : this.visits()));
}
