import { Component, input, output } from '@angular/core';
import { type GymMemberDetail } from '../../../../domain/records/subscription.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { DayPipe } from '../../../core/ui/day.ts';
import { memberTexts } from './texts.ts';

@Component({
  selector: 'app-personal-details',
  imports: [DayPipe],
  template: `
    @let own = profile();
    <div class="row">
      <h2 class="grow">{{ t('gymPersonalInfo') }}</h2>
      <button type="button" class="button small" (click)="edited.emit()">{{ t('gymEdit') }}</button>
    </div>
    @if (own.healthNotes) {
      <p class="banner warning">
        <span
          ><strong>{{ t('gymHealthNotes') }}:</strong>&ngsp;<bdi>{{ own.healthNotes }}</bdi></span
        >
      </p>
    }
    <dl class="details">
      <div>
        <dt>{{ t('gymAge') }}</dt>
        <dd>
          {{ own.age === null ? '—' : t('gymAgeYears', { n: own.age }) }}
          @if (own.birthDate) {
            <span class="muted">
              · <span class="num">{{ own.birthDate | day }}</span></span
            >
          }
        </dd>
      </div>
      <div>
        <dt>{{ t('gymGender') }}</dt>
        <dd>{{ own.gender ? t(own.gender === 'MALE' ? 'gymGender_MALE' : 'gymGender_FEMALE') : '—' }}</dd>
      </div>
      <div>
        <dt>{{ t('gymColPhone') }}</dt>
        <dd class="num">{{ own.phone || '—' }}</dd>
      </div>
      <div>
        <dt>{{ t('gymAddress') }}</dt>
        <dd>
          <bdi>{{ own.address || '—' }}</bdi>
        </dd>
      </div>
      <div>
        <dt>{{ t('gymEmergencyContact') }}</dt>
        <dd>
          @if (own.emergencyName || own.emergencyPhone) {
            <bdi>{{ own.emergencyName }}</bdi>&ngsp; <span class="num">{{ own.emergencyPhone }}</span>
          } @else {
            —
          }
        </dd>
      </div>
      @if (own.notes) {
        <div>
          <dt>{{ t('gymNotes') }}</dt>
          <dd>
            <bdi>{{ own.notes }}</bdi>
          </dd>
        </div>
      }
    </dl>
  `,
  host: { class: 'card stack' },
})
export class PersonalDetails {
  readonly profile = input.required<NonNullable<GymMemberDetail['profile']>>();
  readonly edited = output();

  protected readonly t = injectTexts(memberTexts);
}
