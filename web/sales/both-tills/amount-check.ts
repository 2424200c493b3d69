import { Directive } from '@angular/core';
import { parseAmount } from '../../../domain/digits.ts';

/** Watches the amounts of a dialog: an empty field says "all of it", one with "12,5" in it doesn't. */
@Directive({ host: { '(input)': 'watch($any($event.target))' } })
export class AmountCheck {
  /** Where something was typed that is no amount. */
  private unclear?: HTMLInputElement;

  /** False when it isn't clear what a field says, even after it was emptied for that; the field gets the focus. */
  areClear(): boolean {
    const field = this.unclear;
    if (!field?.isConnected || parseAmount(field.value) !== null) return true;
    // Told once, the cashier may mean the empty field.
    if (!field.value) this.unclear = undefined;
    field.focus();
    return false;
  }

  protected watch(field: HTMLInputElement): void {
    if (!field.matches('.num')) return;
    if (field.value.trim() && parseAmount(field.value) === null) this.unclear = field;
    else if (field === this.unclear) this.unclear = undefined;
  }
}
