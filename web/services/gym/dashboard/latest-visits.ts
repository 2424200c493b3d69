import { Component, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { type CheckInEntry } from '../../../../domain/records/subscription.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { DayPipe } from '../../../core/ui/day.ts';
import { Avatar } from '../avatar.ts';
import { resultTone } from '../standing.ts';
import { gymHomeTexts } from './texts.ts';

@Component({
  selector: 'app-latest-visits',
  imports: [Avatar, DayPipe, RouterLink],
  template: `
    <div class="row">
      <h2 class="grow">
        {{ t('gymRecentCheckIns') }} <span class="badge num">{{ visits().length }}</span>
      </h2>
      <a class="button small" routerLink="/gym/check-in">{{ t('gymCheckInButton') }}</a>
    </div>
    <ul>
      @for (visit of visits(); track visit.id) {
        <li>
          <app-avatar [name]="visit.clientName" />
          <span class="who">
            <a class="link" [routerLink]="['/gym/members', visit.clientId]"
              ><bdi>{{ visit.clientName }}</bdi></a
            >
            <br />
            <span class="muted small">
              <span class="num">{{ visit.checkedInAt | day: 'time' }}</span>
              @if (visit.planName) {
                · <bdi>{{ visit.planName }}</bdi>
              }
            </span>
          </span>
          <span class="badge" [class]="tone(visit.result)">{{ t(resultKey(visit)) }}</span>
          @if (visit.admitted && !visit.checkedOutAt) {
            <button type="button" class="button small" (click)="left.emit(visit)">
              {{ t('gymCheckOut') }}
            </button>
          }
        </li>
      } @empty {
        <li class="muted">{{ t('gymNoCheckInsToday') }}</li>
      }
    </ul>
  `,
  styleUrl: '../visitor-list.css',
  host: { class: 'card stack' },
})
export class LatestVisits {
  readonly visits = input.required<readonly CheckInEntry[]>();
  readonly left = output<CheckInEntry>();

  protected readonly t = injectTexts(gymHomeTexts);
  protected readonly tone = resultTone;
  protected readonly resultKey = ({ result }: CheckInEntry) => `gymResult_${result}` as const;
}
