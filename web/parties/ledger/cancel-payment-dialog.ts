import { Component, input, output, signal } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { ledgerTexts } from './texts.ts';

/** Asks why a payment is cancelled. */
@Component({
  selector: 'app-cancel-payment-dialog',
  imports: [CheckedForm, Dialog, FieldProblem],
  template: `
    <app-dialog size="small" [heading]="t('cancelPayment')" [busy]="busy()" (closed)="closed.emit()">
      @if (error()) {
        <p class="banner danger" role="alert">{{ error() }}</p>
      }
      <p>{{ t('confirmCancelPayment') }}</p>
      <form id="cancel-payment" appCheckedForm (submitted)="confirmed.emit(reason().trim())">
        <label class="field" [problem]="reason().trim() ? '' : t('cancelPaymentReasonRequired')">
          <span>{{ t('cancelReasonLabel') }}</span>
          <textarea
            #field
            rows="3"
            maxlength="500"
            [placeholder]="t('cancelReasonPlaceholder')"
            [value]="reason()"
            (input)="reason.set(field.value)"
          ></textarea>
        </label>
      </form>
      <footer>
        <button type="button" class="button" (click)="closed.emit()">{{ t('back') }}</button>
        <button form="cancel-payment" class="button primary danger">{{ t('cancelPayment') }}</button>
      </footer>
    </app-dialog>
  `,
})
export class CancelPaymentDialog {
  readonly busy = input(false);
  readonly error = input('');
  /** With the reason. */
  readonly confirmed = output<string>();
  readonly closed = output();

  protected readonly t = injectTexts(ledgerTexts);
  protected readonly reason = signal('');
}
