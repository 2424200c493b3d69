import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ORDINARY, type PriceChange } from './price-change.ts';
import { PriceListService } from './price-list-service.ts';

/** Stores the prices that go with a product, once the product itself is saved. */
@Injectable({ providedIn: 'root' })
export class PriceWriter {
  private readonly lists = inject(PriceListService);

  /** Answers whether all of them were stored. */
  async store(changes: readonly PriceChange[]): Promise<boolean> {
    const isOrdinary = changes.some(({ list }) => list === ORDINARY);
    const ordinaryId = isOrdinary ? await this.ordinaryListId().catch(() => null) : null;
    const answers = await Promise.allSettled(
      changes.map(change => this.send(change, change.list || ordinaryId)),
    );
    return answers.every(({ status }) => status === 'fulfilled');
  }

  private async ordinaryListId(): Promise<number | null> {
    const lists = await firstValueFrom(this.lists.getAll());
    return (lists.find(({ isDefault }) => isDefault) ?? lists[0])?.id ?? null;
  }

  private async send({ packagingId, price, currency }: PriceChange, list: number | null): Promise<void> {
    if (!list) throw new Error('There is no price list to store the price in.');
    const answer =
      price === null
        ? this.lists.deletePackagingPrice(list, packagingId)
        : this.lists.upsertPackagingPrice(list, { packagingId, price, currency });
    await firstValueFrom(answer, { defaultValue: undefined });
  }
}
