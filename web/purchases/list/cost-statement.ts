import { Component, computed, inject, input } from '@angular/core';
import { goodsLandedTotalOfItems } from '../../../domain/landed-cost.ts';
import { type Purchase } from '../../../domain/records/purchase.ts';
import { DocumentMoney } from '../../core/currency/document-money.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { ScrollArea } from '../../core/ui/scroll-area.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { costStatementTexts } from './cost-statement-texts.ts';

/** What the goods of a purchase really cost, with their share of its extra costs and discount. */
@Component({
  selector: 'app-purchase-cost-statement',
  imports: [ScrollArea, UnitLabelPipe],
  templateUrl: './cost-statement.html',
  styles: `
    :host {
      display: grid;
      gap: var(--space-2);
      grid-template-columns: minmax(0, 1fr);
    }
    :host(:empty) {
      display: none;
    }
  `,
})
export class PurchaseCostStatementWidget {
  readonly purchase = input<Purchase | null>(null);

  private readonly money = inject(DocumentMoney);
  protected readonly t = injectTexts(costStatementTexts);
  protected readonly costs = computed(() => this.purchase()?.extraCosts ?? []);

  protected readonly rows = computed(() =>
    (this.purchase()?.items ?? []).map(line => {
      const landed = line.landedCostPerItem ?? line.costPerItem;
      return {
        id: line.id,
        name: line.customName || line.productName,
        quantity: line.quantity,
        unit: line.packaging?.name,
        cost: this.base(line.costPerItem),
        landed: this.base(landed),
        total: this.base(landed * line.quantity),
      };
    }),
  );
  protected readonly landedTotal = computed(() => this.base(goodsLandedTotalOfItems(this.purchase()?.items)));
  protected readonly costsTotal = computed(() => this.own(this.purchase()?.extraCostsAmountDisplay ?? 0));

  /** A base amount at the purchase's own rate, so that it reads the same on any later day. */
  private base(amount: number): string {
    return this.money.base(amount, this.purchase() ?? {});
  }

  protected own(amount: number): string {
    return this.money.own(amount, this.purchase() ?? {});
  }
}
