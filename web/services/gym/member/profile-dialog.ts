import { Component, type OnInit, inject, input, output, signal } from '@angular/core';
import { switchMap } from 'rxjs';
import { type GymMemberDetail } from '../../../../domain/records/subscription.ts';
import { SubscriptionService } from '../../../api/subscription-service.ts';
import { errorText } from '../../../core/http/api-error.ts';
import { Sending } from '../../../core/http/sending.ts';
import { typedOver } from '../../../core/http/typed-over.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../../core/ui/checked-form.ts';
import { Dialog } from '../../../core/ui/dialog.ts';
import { GymMemberFormWidget } from '../members/gym-member-form.ts';
import { blankMemberProfile, tidied } from '../members/profile.ts';
import { memberTexts } from './texts.ts';

/** Changes the personal details of a member. */
@Component({
  selector: 'app-profile-dialog',
  imports: [CheckedForm, Dialog, GymMemberFormWidget],
  template: `
    <app-dialog [heading]="t('gymPersonalInfo')" [busy]="sending.isBusy()" (closed)="closed.emit()">
      <form id="profile" class="stack" appCheckedForm (submitted)="save()">
        @if (sending.error()) {
          <p class="banner danger" role="alert">{{ sending.error() }}</p>
        }
        <app-gym-member-form [showExtra]="true" [(model)]="profile" />
      </form>
      <footer>
        <button type="button" class="button" (click)="closed.emit()">{{ t('gymCancel') }}</button>
        <button form="profile" class="button primary">{{ t('gymSave') }}</button>
      </footer>
    </app-dialog>
  `,
})
export class ProfileDialog implements OnInit {
  readonly of = input.required<GymMemberDetail>();
  readonly done = output();
  readonly closed = output();

  private readonly service = inject(SubscriptionService);

  protected readonly t = injectTexts(memberTexts);
  protected readonly sending = new Sending();
  protected readonly profile = signal(blankMemberProfile());

  ngOnInit(): void {
    const { member, profile } = this.of();
    if (!profile) return this.profile.set(blankMemberProfile(member.name));
    const { age: _age, ...fields } = profile;
    this.profile.set(fields);
  }

  protected save(): void {
    const { member, profile } = this.of();
    this.sending.send(
      this.service
        .member(member.clientId)
        .pipe(
          switchMap(now =>
            this.service.saveProfile(
              member.clientId,
              typedOver(tidied(this.profile()), profile ?? {}, now.profile ?? undefined),
            ),
          ),
        ),
      () => this.done.emit(),
      error => errorText(error, this.t('gymActionFailed')),
    );
  }
}
