import { Component, DestroyRef, type OnInit, computed, inject, input, output } from '@angular/core';
import { type Client, type PartyKind, type Supplier } from '../../../domain/records/party.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { type Account } from './account.ts';
import { BalanceHead } from './balance-head.ts';
import { type LedgerLinkedDocument } from './documents.ts';
import { ledgerTexts } from './texts.ts';

export interface LedgerDialogResult {
  /** Something moved the balance: whoever shows it has to read it again. */
  paymentRecorded: boolean;
}

/**
 * All that is done with a party's running balance: payments, their history, corrections.
 *
 * `<app-ledger-payment-modal kind="CLIENT" [party]="client" [linkedSale]="linkedDocument(sale)" (closed)="…" />`
 *
 * Present while it is open; the host takes it away on `closed`. With a linked document that is still owed it opens on the
 * payment of it.
 */
@Component({
  selector: 'app-ledger-payment-modal',
  imports: [BalanceHead, Dialog],
  template: `
    <app-dialog [heading]="party().name" (closed)="closed.emit({ paymentRecorded: false })">
      <app-balance-head [account]="account()" />
    </app-dialog>
  `,
})
export class LedgerPaymentDialog implements OnInit {
  readonly kind = input.required<PartyKind>();
  readonly party = input.required<Client | Supplier>();
  /** The one document that is paid: a client's sale or a supplier's purchase. */
  readonly linkedSale = input<LedgerLinkedDocument | null>(null);
  readonly closed = output<LedgerDialogResult>();

  protected readonly t = injectTexts(ledgerTexts);
  private readonly currencies = inject(CurrencyService);
  protected readonly account = computed<Account>(() => ({
    shop: this.currencies.shop(),
    kind: this.kind(),
    party: this.party(),
    currency: this.currencies.getModeValue(),
  }));

  constructor() {
    const before = this.currencies.getModeValue();
    inject(DestroyRef).onDestroy(() => this.show(before));
  }

  ngOnInit(): void {
    this.show(this.linkedSale()?.currencyMode || this.party().preferredCurrency);
  }

  /** The dialog only borrows the display currency: it is never stored, so that not even a closed window keeps it. */
  private show(code: string | null): void {
    if (this.currencies.isShopCurrency(code)) this.currencies.setMode(code!, { isForNow: true });
  }
}
