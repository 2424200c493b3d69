import { Component, inject, input, output, signal } from '@angular/core';
import { type Payment } from '../../../domain/records/payment.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { PaymentService } from '../shared/payment-service.ts';
import { Ledger } from './ledger.ts';
import { ledgerTexts } from './texts.ts';

/** Asks why a payment is cancelled, and cancels it. */
@Component({
  selector: 'app-cancel-payment-dialog',
  imports: [CheckedForm, Dialog, FieldProblem],
  template: `
    <app-dialog size="small" [heading]="t('cancelPayment')" [busy]="ledger.isBusy()" (closed)="closed.emit()">
      @if (ledger.error(); as error) {
        <p class="banner danger" role="alert">{{ error }}</p>
      }
      <p>{{ t('confirmCancelPayment') }}</p>
      <form id="cancel-payment" appCheckedForm (submitted)="cancel()">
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
  readonly payment = input.required<Payment>();
  readonly closed = output();

  protected readonly ledger = inject(Ledger);
  protected readonly t = injectTexts(ledgerTexts);
  protected readonly reason = signal('');
  private readonly payments = inject(PaymentService);

  protected async cancel(): Promise<void> {
    const { id } = this.payment();
    const reason = this.reason().trim();
    const isDone = await this.ledger.attempt(
      () => this.ledger.move({ id, reason }, () => this.payments.cancel(id, reason)),
      this.t('failedToCancelPayment'),
    );
    if (isDone) this.closed.emit();
  }
}
