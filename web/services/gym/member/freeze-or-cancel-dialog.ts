import { Component, computed, inject, input, output, signal } from '@angular/core';
import { type Subscription } from '../../../../domain/records/subscription.ts';
import { SubscriptionService } from '../../../api/subscription-service.ts';
import { errorText } from '../../../core/http/api-error.ts';
import { Sending } from '../../../core/http/sending.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { PermissionsService } from '../../../core/session/permissions-service.ts';
import { CheckedForm } from '../../../core/ui/checked-form.ts';
import { Dialog } from '../../../core/ui/dialog.ts';
import { memberTexts } from './texts.ts';

/** Freezes or cancels the subscription that it was opened for. */
@Component({
  selector: 'app-freeze-or-cancel',
  imports: [CheckedForm, Dialog],
  template: `
    <app-dialog
      size="small"
      [heading]="action()"
      [busy]="sending.isBusy()"
      [backdropCloses]="true"
      (closed)="closed.emit()"
    >
      <form id="reason" class="stack" appCheckedForm (submitted)="save()">
        @if (sending.error()) {
          <p class="banner danger" role="alert">{{ sending.error() }}</p>
        }
        <p>{{ hint() }}</p>
        <label class="field">
          <span>{{ t('gymReason') }}</span>
          <input #field data-focus maxlength="500" [value]="reason()" (input)="reason.set(field.value)" />
        </label>
        @if (isFreeze() && isAdmin) {
          <label class="check">
            <input #box type="checkbox" [checked]="override()" (change)="override.set(box.checked)" />
            {{ t('gymFreezeOverride') }}
          </label>
        }
      </form>
      <footer>
        <button type="button" class="button" (click)="closed.emit()">
          {{ t(isFreeze() ? 'gymCancel' : 'gymBack') }}
        </button>
        <button form="reason" class="button primary" [class.danger]="!isFreeze()">{{ action() }}</button>
      </footer>
    </app-dialog>
  `,
})
export class FreezeOrCancelDialog {
  readonly subscription = input.required<Subscription>();
  readonly isFreeze = input.required<boolean>();
  readonly done = output();
  readonly closed = output();

  private readonly service = inject(SubscriptionService);

  protected readonly t = injectTexts(memberTexts);
  protected readonly isAdmin = inject(PermissionsService).isAdmin();
  protected readonly sending = new Sending();
  protected readonly reason = signal('');
  protected readonly override = signal(false);
  protected readonly action = computed(() => this.t(this.isFreeze() ? 'gymFreeze' : 'gymCancelSubscription'));
  protected readonly hint = computed(() => {
    if (!this.isFreeze()) return this.t('gymCancelHint');
    const { freezeDaysAllowed, freezeDaysUsed, maxFreezes, freezesUsed } = this.subscription();
    return this.t('gymFreezeAllowance', {
      days: freezeDaysAllowed - freezeDaysUsed,
      times: maxFreezes - freezesUsed,
    });
  });

  protected save(): void {
    const { id } = this.subscription();
    const reason = this.reason().trim();
    this.sending.send(
      this.isFreeze() ? this.service.freeze(id, reason, this.override()) : this.service.cancel(id, reason),
      () => this.done.emit(),
      error => errorText(error, this.t('gymActionFailed')),
    );
  }
}
