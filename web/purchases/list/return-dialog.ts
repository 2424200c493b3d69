import { Component, type OnInit, computed, inject, input, output, signal } from '@angular/core';
import { type Purchase, type ReturnablePurchaseItem } from '../../../domain/records/purchase.ts';
import { errorText } from '../../core/http/api-error.ts';
import { LastingKey } from '../../core/http/request-key.ts';
import { Sending } from '../../core/http/sending.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { Icon } from '../../core/ui/icon.ts';
import { ListView } from '../../core/ui/list-view.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { ServerList } from '../../core/ui/server-list.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { PurchaseService } from '../shared/purchase-service.ts';
import { PurchaseMoney } from './purchase-money.ts';
import { purchaseTexts } from './texts.ts';

/** Sends some of the goods of a purchase back to the supplier. */
@Component({
  selector: 'app-return-purchase',
  imports: [Dialog, Icon, ListView, NumberField, UnitLabelPipe],
  templateUrl: './return-dialog.html',
  styleUrl: './return-dialog.css',
})
export class ReturnPurchaseDialog implements OnInit {
  readonly purchase = input.required<Purchase>();
  readonly returned = output();
  readonly closed = output();

  private readonly service = inject(PurchaseService);
  private readonly money = inject(PurchaseMoney);
  private readonly key = new LastingKey();

  protected readonly t = injectTexts(purchaseTexts);
  protected readonly sending = new Sending();
  protected readonly lines = new ServerList({
    query: {},
    load: () => this.service.getReturnableItems(this.purchase().id),
    explain: error => errorText(error, this.t('failedToLoadReturnableItems')),
  });
  /** By line; none stays. */
  protected readonly quantities = signal<ReadonlyMap<number, number>>(new Map());
  protected readonly reason = signal('');
  protected readonly returnable = computed(() =>
    this.lines.rows().filter(({ availableToReturn }) => availableToReturn > 0),
  );
  protected readonly subtotal = computed(() => {
    const cost = (line: ReturnablePurchaseItem) => this.quantityOf(line) * line.costPerItem;
    const sum = this.lines.rows().reduce((sum, line) => sum + cost(line), 0);
    return this.money.base(sum, this.purchase());
  });

  ngOnInit(): void {
    this.lines.load();
  }

  protected quantityOf({ purchaseItemId }: ReturnablePurchaseItem): number {
    return this.quantities().get(purchaseItemId) ?? 0;
  }

  protected change(line: ReturnablePurchaseItem, quantity: number | null): void {
    const within = Math.min(Math.max(quantity ?? 0, 0), line.availableToReturn);
    this.quantities.update(quantities => {
      const others = [...quantities].filter(([id]) => id !== line.purchaseItemId);
      return new Map(within ? [...others, [line.purchaseItemId, within]] : others);
    });
  }

  protected takeAll(): void {
    this.quantities.set(
      new Map(this.returnable().map(line => [line.purchaseItemId, line.availableToReturn])),
    );
  }

  protected clear(): void {
    this.quantities.set(new Map());
  }

  protected send(): void {
    const items = [...this.quantities()].map(([purchaseItemId, quantity]) => ({ purchaseItemId, quantity }));
    if (!items.length) return this.sending.error.set(this.t('nothingSelectedToReturn'));
    const request = { items, reason: this.reason() || undefined };
    this.sending.send(
      this.service.returnItems(this.purchase().id, request, { idempotencyKey: this.key.of(request) }),
      () => this.returned.emit(),
      error => errorText(error, this.t('failedToProcessReturn')),
    );
  }
}
