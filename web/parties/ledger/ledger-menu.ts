import { Component, computed, inject } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { EmptyState } from '../../core/ui/empty-state.ts';
import { Icon } from '../../core/ui/icon.ts';
import { ListView } from '../../core/ui/list-view.ts';
import { Adjusting } from './adjusting.ts';
import { Erasing } from './erasing.ts';
import { FxPanel } from './fx-panel.ts';
import { Ledger } from './ledger.ts';
import { OpenInvoices } from './open-invoices.ts';
import { isAdvance } from './payment-rules.ts';
import { ledgerTexts } from './texts.ts';

/** What can be done with the account. */
@Component({
  selector: 'app-ledger-menu',
  imports: [EmptyState, FxPanel, Icon, ListView, OpenInvoices],
  template: `
    <app-fx-panel />
    <button type="button" class="choice main" data-focus (click)="ledger.goTo('pay')">
      <svg icon="handCoins"></svg>
      <span>
        <strong>{{ t(isAdvance() ? 'recordAdvancePayment' : 'generalPayment') }}</strong>
        <small>{{ payHint() }}</small>
      </span>
    </button>
    <section class="stack">
      <h3>
        {{ t('unpaidInvoices') }}
        @if (ledger.invoices.rows().length; as count) {
          <span class="badge num">{{ count }}</span>
        }
      </h3>
      <app-list [of]="ledger.invoices">
        <app-open-invoices />
        <app-empty-state [heading]="t('noUnpaidInvoices')" />
      </app-list>
    </section>
    <div class="choices">
      <button type="button" class="choice" (click)="ledger.goTo('history')">
        <svg icon="history"></svg>
        <span>
          <strong>
            {{ t('paymentHistory') }}
            @if (payments(); as count) {
              <span class="badge num">{{ count }}</span>
            }
          </strong>
          <small>{{ t('quickActionHistoryHint') }}</small>
        </span>
      </button>
      @if (canErase()) {
        <button type="button" class="choice danger" (click)="erase()">
          <svg icon="eraser"></svg>
          <span>
            <strong>{{ t('eraseBalance') }}</strong>
            <small>{{ t('eraseBalanceMenuHint') }}</small>
          </span>
        </button>
      }
    </div>
    <details>
      <summary>{{ t('advanced') }}</summary>
      <button type="button" class="choice" (click)="adjust()">
        <svg icon="pencil"></svg>
        <span>
          <strong>{{ t('adjustBalance') }}</strong>
          <small>{{ t('adjustBalanceMenuHint') }}</small>
        </span>
      </button>
    </details>
  `,
  styleUrl: './ledger-menu.css',
})
export class LedgerMenu {
  protected readonly ledger = inject(Ledger);
  protected readonly t = injectTexts(ledgerTexts);
  private readonly adjusting = inject(Adjusting);
  private readonly erasing = inject(Erasing);

  protected readonly isAdvance = computed(() => isAdvance(this.ledger.payable()));
  protected readonly payHint = computed(() => {
    if (!this.isAdvance()) return this.t('generalPaymentHint');
    return this.t(this.ledger.isClient() ? 'advancePaymentMenuHintClient' : 'advancePaymentMenuHintSupplier');
  });
  protected readonly payments = computed(
    () => this.ledger.history.rows().filter(({ kind }) => kind === 'payment').length,
  );
  protected readonly canErase = computed(
    () => this.ledger.invoices.rows().length > 0 || Math.abs(this.ledger.party().balance) >= 0.00005,
  );

  protected adjust(): void {
    this.adjusting.enterExact();
    this.ledger.goTo('adjust');
  }

  protected erase(): void {
    this.erasing.start();
    this.ledger.goTo('erase');
  }
}
