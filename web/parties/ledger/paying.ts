import { Injectable, computed, inject, signal } from '@angular/core';
import { isoDate } from '../../../domain/business-day.ts';
import { isZeroIn, round6 } from '../../../domain/money.ts';
import { type PaymentRequest } from '../../../domain/records/payment.ts';
import { PaymentService } from '../../api/payment-service.ts';
import { isUnanswered } from '../../core/http/api-error.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { momentOn, shopToday } from '../../core/shop/shop-day.ts';
import { SaleShift } from '../../shifts/shared/sale-shift.ts';
import { type Typed, typedIn } from './account.ts';
import { directionOf } from './adjustment-rules.ts';
import { type OpenInvoice } from './documents.ts';
import { Ledger } from './ledger.ts';
import {
  type Fill,
  type Outcome,
  allocationOf,
  filled,
  notesOf,
  outcomeOf,
  paymentRate,
  worth,
} from './payment-rules.ts';
import { ledgerTexts } from './texts.ts';

/** What is sent for what was typed, and what it is to do. */
interface TypedPayment {
  typed: string;
  request: PaymentRequest;
  outcome: Outcome;
}

/** A payment as it is typed, and how it is recorded. */
@Injectable()
export class Paying {
  private readonly paying = new Attempt('payment');
  private readonly settling = new Attempt('settled-balance');
  private readonly ledger = inject(Ledger);
  private readonly payments = inject(PaymentService);
  private readonly shift = inject(SaleShift);
  private readonly t = injectTexts(ledgerTexts);

  /** A filled amount follows what is due, and the currency; a typed one is only converted. */
  private readonly source = signal<Fill | Typed | null>(null);
  readonly amount = computed(() => {
    const source = this.source();
    return typeof source === 'string'
      ? filled(source, this.ledger.payable())
      : typedIn(this.ledger.account(), source);
  });
  /** Its answer got lost: it may be recorded, and what is owed may look different by now. */
  private unanswered: TypedPayment | null = null;
  readonly notes = signal('');
  /** Emptied, it means today. */
  readonly date = signal(shopToday());

  readonly worth = computed(() => worth(this.ledger.payable(), this.amount()));
  readonly outcome = computed(() => outcomeOf(this.ledger.payable(), this.amount()));
  readonly allocation = computed(() => allocationOf(this.ledger.payable(), this.amount()));

  readonly needsShift = this.shift.isMissing;
  readonly canRecord = () => (this.amount() ?? 0) > 0 && !this.needsShift();

  fill(fill: Fill): void {
    this.source.set(fill);
  }

  payFor(invoice: OpenInvoice): void {
    this.ledger.pick(invoice);
    this.fill('document');
    this.ledger.goTo('pay');
  }

  type(amount: number | null): void {
    this.source.set(amount === null ? null : { amount, currency: this.ledger.account().currency });
  }

  isBackdated(): boolean {
    return !!this.date() && this.date() !== shopToday();
  }

  async record(): Promise<void> {
    if (!this.canRecord()) return;
    const document = this.ledger.document();
    const payment = this.typedPayment();
    // Filled in, it would follow what a lost answer has changed.
    this.type(this.amount());
    const isPaid = await this.ledger.attempt(() => this.send(payment), this.t('paymentFailed'));
    if (!isPaid) return;
    const { documentGap, residual } = payment.outcome;
    this.source.set(null);
    this.notes.set('');
    this.date.set(shopToday());

    if (!document) this.ledger.goTo('menu');
    this.ledger.success.set(this.t('paymentRecorded'));
    if (document && documentGap) await this.settleDocument(document.id, documentGap);
    else if (residual) await this.settleResidual(residual);
  }

  /** The same payment is sent again as it was. */
  private typedPayment(): TypedPayment {
    const { account, document } = this.ledger.payable();
    const typed = [this.amount(), account.currency, document?.id, this.date(), this.notes()].join('|');
    return this.unanswered?.typed === typed
      ? this.unanswered
      : { typed, request: this.request(), outcome: this.outcome() };
  }

  private async send(payment: TypedPayment): Promise<void> {
    this.unanswered = payment;
    const { request } = payment;
    try {
      await this.shift.sell(shiftId =>
        this.ledger.move(this.payments.recordPayment({ ...request, shiftId }, this.paying)),
      );
      this.unanswered = null;
    } catch (error) {
      if (!isUnanswered(error)) this.unanswered = null;
      throw error;
    }
  }

  private request(): PaymentRequest {
    const { account, document } = this.ledger.payable();
    const amount = this.amount();
    const isClient = this.ledger.isClient();
    const partyId = this.ledger.party().id;
    return {
      totalAmount: amount!,
      currencyMode: account.currency,
      currencyRate: paymentRate(this.ledger.payable(), amount),
      rateOf: account.currency,
      paymentDate: momentOn(this.date()),
      notes: notesOf(this.ledger.payable(), this.amount(), this.notes()),
      ...(isClient
        ? { type: 'IN', clientId: partyId, saleId: document?.id }
        : { type: 'OUT', supplierId: partyId, purchaseId: document?.id }),
    };
  }

  /** The document was paid in full in its own currency: what differs in the base currency is the rate's doing. */
  private settleDocument(id: number, gap: number): Promise<boolean> {
    const isClient = this.ledger.isClient();
    return this.settle(
      gap > 0
        ? isClient
          ? { saleId: id }
          : { purchaseId: id }
        : this.movement(round6(-gap), directionOf(this.ledger.kind(), true)),
    );
  }

  /** Only what was foreseen: the party may have bought something meanwhile. */
  private async settleResidual(foreseen: number): Promise<void> {
    const { shop, party } = this.ledger.account();
    if (isZeroIn(shop, party.balance - foreseen, shop.base)) await this.settleBalance();
  }

  /** Books the whole balance as an exchange difference. */
  settleBalance(): Promise<boolean> {
    const { balance } = this.ledger.party();
    return this.settle(this.movement(Math.abs(balance), directionOf(this.ledger.kind(), balance < 0)));
  }

  private movement(amount: number, direction: 'DEBIT' | 'CREDIT') {
    return { amount, direction, currencyMode: this.ledger.account().shop.base, currencyRate: 1 };
  }

  private settle(
    what: { saleId: number } | { purchaseId: number } | ReturnType<Paying['movement']>,
  ): Promise<boolean> {
    return this.ledger.attempt(
      () =>
        this.ledger.adjust(
          {
            ...what,
            type: 'FX_DIFFERENCE',
            note: this.t('fxDiffNote'),
            effectiveDate: isoDate(new Date()),
          },
          this.settling,
        ),
      this.t('errorSavingAdjustment'),
    );
  }
}
