import { Component, inject, input, output } from '@angular/core';
import { returnedState, returnsText } from '../../../domain/documents/settlement.ts';
import { type Purchase } from '../../../domain/records/purchase.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { DocumentMoney } from '../../core/currency/document-money.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { EmptyState } from '../../core/ui/empty-state.ts';
import { Icon } from '../../core/ui/icon.ts';
import { ListView } from '../../core/ui/list-view.ts';
import { Popover } from '../../core/ui/popover.ts';
import { PurchaseList } from './purchase-list.ts';
import {
  type ChosenAction,
  type Offer,
  type PurchaseAction,
  actionsFor,
  paymentState,
} from './purchase-rules.ts';
import { PurchaseState } from './purchase-state.ts';
import { purchaseTexts } from './texts.ts';

/** The page of purchases with what each came to, what is paid of it and what came back. */
@Component({
  selector: 'app-purchase-table',
  imports: [DayPipe, EmptyState, Icon, ListView, Popover, PurchaseState],
  templateUrl: './purchase-table.html',
  styleUrl: './purchase-table.css',
})
export class PurchaseTable {
  readonly codes = input.required<Offer['codes']>();
  readonly chosen = output<ChosenAction>();
  readonly added = output();

  protected readonly t = injectTexts(purchaseTexts);
  protected readonly list = inject(PurchaseList);
  protected readonly money = inject(DocumentMoney);
  protected readonly currency = inject(CurrencyService);
  protected readonly paymentState = paymentState;
  protected readonly returnedState = returnedState;
  protected readonly returnsText = returnsText;

  protected readonly icons = {
    saveAsPdf: 'fileDown',
    paySupplier: 'handCoins',
    printBarcodes: 'scanBarcode',
    editPurchase: 'pencil',
    returnItems: 'undo2',
    cancel: 'ban',
    view: 'eye',
    print: 'printer',
  } as const;

  protected readonly actionsFor = (purchase: Purchase) =>
    actionsFor(purchase, { hasLedger: this.list.hasLedger, codes: this.codes() });

  /** Where the entries begin that change the purchase. */
  protected readonly firstChange = (actions: readonly PurchaseAction[]) =>
    actions.findIndex(action => action === 'editPurchase' || action === 'returnItems');
}
