import { Component, inject, input, output, signal } from '@angular/core';
import { type ShareholderTransaction } from '../../../domain/records/shareholders.ts';
import { ShareholderService } from '../../accounting/shared/shareholder-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { RecordingDialog } from '../../core/recording/recording-dialog.ts';
import { Recording } from '../../core/recording/recording.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { paymentTexts } from './texts.ts';

/** Takes an owner's deposit back; it stays on record. */
@Component({
  selector: 'app-cancel-deposit-dialog',
  imports: [FieldProblem, RecordingDialog],
  template: `
    <app-recording-dialog
      [recording]="recording"
      [heading]="t('cancelDepositTitle')"
      [backdropCloses]="true"
      [isComplete]="!!reason().trim()"
      [action]="t('cancelDepositTitle')"
      [question]="t('cancelDepositTitle')"
      [summary]="[
        [t('partner'), partner()],
        [t('amount'), amount()],
        [t('reason'), reason()],
      ]"
      [success]="t('depositCancelled')"
      (confirmed)="cancel()"
    >
      <p class="banner warning">{{ t('cancelDepositWarning') }}</p>
      <label class="field" [problem]="reason().trim() ? '' : t('fieldRequired')">
        <span class="required">{{ t('reason') }}</span>
        <textarea
          #field
          rows="2"
          maxlength="500"
          [value]="reason()"
          (input)="reason.set(field.value)"
        ></textarea>
      </label>
    </app-recording-dialog>
  `,
})
export class CancelDepositDialog {
  readonly deposit = input.required<ShareholderTransaction>();
  readonly partner = input.required<string>();
  readonly amount = input.required<string>();
  readonly saved = output();
  readonly closed = output();

  private readonly service = inject(ShareholderService);
  protected readonly t = injectTexts(paymentTexts);
  protected readonly recording = new Recording(this, 1000);
  protected readonly reason = signal('');

  protected cancel(): void {
    const { id, shareholderId } = this.deposit();
    this.recording.send(
      this.service.cancelTransaction(shareholderId, id, this.reason().trim()),
      this.t('errorCancellingDeposit'),
    );
  }
}
