import { signal } from '@angular/core';
import { localStore } from '../../core/local-store.ts';

const KEYS = {
  packagings: 'sarvo.quickPick.packagingCards',
  amounts: 'sarvo.quickPick.amountCards',
  perRow: 'sarvo.quickPick.cardsPerRow',
} as const;

export const PER_ROW_CHOICES = [4, 5, 6, 7, 8];
const USUAL_PER_ROW = 6;

function storedPerRow(): number {
  const stored = Number(localStore.text(KEYS.perRow));
  return PER_ROW_CHOICES.includes(stored) ? stored : USUAL_PER_ROW;
}

/** How this device shows the cards, whoever uses it. */
export class CardPreferences {
  readonly hasPackagings = signal(localStore.text(KEYS.packagings) !== 'false');
  readonly hasAmounts = signal(localStore.text(KEYS.amounts) === 'true');
  readonly perRow = signal(storedPerRow());

  togglePackagings(): void {
    this.hasPackagings.update(has => !has);
    localStore.write(KEYS.packagings, String(this.hasPackagings()));
  }

  toggleAmounts(): void {
    this.hasAmounts.update(has => !has);
    localStore.write(KEYS.amounts, String(this.hasAmounts()));
  }

  choosePerRow(count: number): void {
    if (!PER_ROW_CHOICES.includes(count)) return;
    this.perRow.set(count);
    localStore.write(KEYS.perRow, String(count));
  }
}
