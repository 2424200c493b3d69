import {
  Component,
  type ElementRef,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  viewChild,
} from '@angular/core';
import { nameOf } from '../../../domain/names.ts';
import { lineTotal } from '../../../domain/pricing.ts';
import { type TableOrderItem } from '../../../domain/records/table-order.ts';
import { packagingOf } from '../../catalogue/shared/catalogue.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { LiveShelves } from '../both-tills/live-shelves.ts';
import { ServedTable } from './served-table.ts';
import { tableTexts } from './texts.ts';

/** A line of a table's order. What is typed counts once its field is left; Escape takes it back. */
@Component({
  selector: 'app-order-line',
  imports: [Icon, NumberField, UnitLabelPipe],
  templateUrl: './order-line.html',
  styleUrl: './order-line.css',
  host: { '[class.just-added]': 'table.justAdded() === item().id' },
})
export class OrderLine {
  readonly item = input.required<TableOrderItem>();
  readonly noteRequested = output();

  protected readonly table = inject(ServedTable);
  private readonly currency = inject(CurrencyService);
  private readonly shelves = inject(LiveShelves).shelves;
  private readonly language = inject(TranslationService).language;
  private readonly priceField = viewChild.required<ElementRef<HTMLInputElement>>('priceField');
  protected readonly t = injectTexts(tableTexts);

  protected readonly name = computed(() => nameOf(this.item(), this.language()));
  protected readonly unit = computed(() => {
    const product = this.shelves().catalogue.get(this.item().productId);
    return this.item().customName || product?.system
      ? ''
      : (this.item().packagingName ??
          packagingOf(product, this.item().packagingId)?.name ??
          product?.baseUnit ??
          '');
  });
  /** What is being typed stays when another waiter changes the line, or while what was typed before is being saved. */
  protected typing: 'quantity' | 'price' | null = null;
  protected readonly quantity = linkedSignal<number, number | null>({
    source: () => this.item().quantity,
    computation: (stored, before) => (before && this.typing === 'quantity' ? before.value : stored),
  });
  private readonly storedPrice = computed(() => this.table.shownPrice(this.item()));
  protected readonly price = linkedSignal<number | null, number | null>({
    source: this.storedPrice,
    computation: (stored, before) => (before && this.typing === 'price' ? before.value : stored),
  });
  protected readonly total = computed(() =>
    this.currency.format(lineTotal(this.item().quantity, this.item().pricePerItem)),
  );

  focusPrice(): void {
    this.priceField().nativeElement.focus();
  }

  protected async commitQuantity(): Promise<void> {
    const isTyped = this.typing === 'quantity';
    this.typing = null;
    if (isTyped) await this.table.setQuantity(this.item(), this.quantity());
    // With slow Wi-Fi, the next one may be typed already.
    if (this.typing !== 'quantity') this.quantity.set(this.item().quantity);
  }

  protected async commitPrice(): Promise<void> {
    const isTyped = this.typing === 'price';
    this.typing = null;
    if (isTyped) await this.table.setPrice(this.item(), this.price());
    if (this.typing !== 'price') this.price.set(this.storedPrice());
  }

  protected leave(event: Event): void {
    (event.target as HTMLElement).blur();
  }

  protected takeBack(event: Event): void {
    this.typing = null;
    this.quantity.set(this.item().quantity);
    this.price.set(this.storedPrice());
    this.leave(event);
  }
}
