import { Component, DestroyRef, computed, inject, input, output, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { forkJoin } from 'rxjs';
import { type BusinessHours, isDifferentBusinessDay } from '../../../domain/business-day.ts';
import { type Payment } from '../../../domain/records/payment.ts';
import { type Purchase } from '../../../domain/records/purchase.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { ApiError, errorText } from '../../core/http/api-error.ts';
import { Sending } from '../../core/http/sending.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { PaymentService } from '../../parties/shared/payment-service.ts';
import { PurchaseService } from '../shared/purchase-service.ts';
import { purchaseTexts } from './texts.ts';

/** Undoes a whole purchase: on its own day if it was a mistake, today if the goods went back. */
@Component({
  selector: 'app-cancel-purchase',
  imports: [DayPipe, Dialog],
  templateUrl: './cancel-dialog.html',
  styles: `
    fieldset {
      display: grid;
      gap: var(--space-3);
      margin: 0;
      padding: 0;
      border: 0;
    }
    legend {
      margin-block-end: var(--space-2);
      padding: 0;
    }
    .check {
      align-items: start;
    }
    small {
      display: block;
    }
    ul {
      margin: 0;
      padding-inline-start: var(--space-5);
    }
  `,
})
export class CancelPurchaseDialog {
  readonly purchase = input.required<Purchase>();
  readonly hours = input.required<BusinessHours>();
  readonly cancelled = output();
  readonly closed = output();

  private readonly service = inject(PurchaseService);
  private readonly payments = inject(PaymentService);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly t = injectTexts(purchaseTexts);
  protected readonly currency = inject(CurrencyService);
  protected readonly sending = new Sending();
  /** What has to be unlinked first. */
  protected readonly blocking = signal<readonly Payment[]>([]);
  protected readonly isMistake = signal(true);
  protected readonly isOfAnotherDay = computed(() => {
    const { openHour, closeHour } = this.hours();
    return isDifferentBusinessDay(this.purchase().purchaseDate, new Date(), openHour, closeHour);
  });
  protected readonly days = [
    { isMistake: true, title: 'cancelDateUseOriginal', hint: 'cancelDateUseOriginalHintPurchase' },
    { isMistake: false, title: 'cancelDateUseToday', hint: 'cancelDateUseTodayHintPurchase' },
  ] as const;

  protected cancel(): void {
    this.blocking.set([]);
    this.sending.send(
      this.service.cancel(this.purchase().id, this.isOfAnotherDay() && this.isMistake()),
      () => this.cancelled.emit(),
      error => this.explain(error),
    );
  }

  protected unlinkAndCancel(): void {
    // Whoever has left meanwhile doesn't see what is cancelled.
    const unlinked = forkJoin(this.blocking().map(({ id }) => this.payments.unlink(id)));
    this.sending.send(
      unlinked.pipe(takeUntilDestroyed(this.destroyRef)),
      () => this.cancel(),
      error => errorText(error, this.t('unlinkPaymentFailed')),
    );
  }

  private explain(error: unknown): string {
    if (!(error instanceof ApiError) || error.code !== 'LINKED_PAYMENT_BLOCK')
      return errorText(error, this.t('failedToCancelPurchase'));
    this.payments
      .getPurchasePayments(this.purchase().id)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({ next: payments => this.blocking.set(payments), error: () => {} });
    const amount = this.currency.formatBase(Number(error.body['amount']));
    return this.t('cancelBlockedLinkedPayment', { amount });
  }
}
