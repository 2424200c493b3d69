import { Component, computed, inject, linkedSignal, output, signal } from '@angular/core';
import { type Supplier } from '../../../domain/records/party.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Combobox } from '../../core/ui/combobox.ts';
import { Icon } from '../../core/ui/icon.ts';
import { findSuppliers } from '../delivery/find-suppliers.ts';
import { SupplierService } from '../shared/supplier-service.ts';
import { LiveDelivery } from './live-delivery.ts';
import { NewSupplierDialog } from './new-supplier-dialog.ts';
import { editorTexts } from './texts.ts';

const MOST_SHOWN = 50;

/** The supplier of the purchase: found, added or left out. */
@Component({
  selector: 'app-supplier-area',
  imports: [Combobox, Icon, NewSupplierDialog],
  template: `
    <app-combobox
      class="grow"
      inputId="purchase-supplier"
      [title]="t('supplierIsMerchantHint')"
      [options]="found()"
      [(text)]="text"
      [placeholder]="t('searchSuppliers')"
      (picked)="choose($event)"
      (focusin)="select($event.target)"
      (focusout)="text.set(chosenName())"
    >
      <ng-template let-supplier>
        <span [class.muted]="!supplier">{{ supplier?.name ?? t('noSupplier') }}</span>
        @if (supplier?.phoneNumber) {
          <small class="num muted">{{ supplier.phoneNumber }}</small>
        }
      </ng-template>
      @if (live.delivery().supplier) {
        <button
          type="button"
          class="button quiet small icon"
          [title]="t('remove')"
          [attr.aria-label]="t('remove')"
          (click)="choose(null)"
        >
          <svg icon="x"></svg>
        </button>
      }
    </app-combobox>
    <button
      type="button"
      class="button icon"
      [title]="t('addSupplier')"
      [attr.aria-label]="t('addSupplier')"
      (click)="isAdding.set(true)"
    >
      <svg icon="userPlus"></svg>
    </button>
    @if (isAdding()) {
      <app-new-supplier-dialog (saved)="add($event)" (closed)="isAdding.set(false)" />
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: var(--space-2);
      min-inline-size: 0;
    }
  `,
})
export class SupplierArea {
  readonly chosen = output();

  protected readonly live = inject(LiveDelivery);
  protected readonly t = injectTexts(editorTexts);
  private readonly suppliers = signal<readonly Supplier[]>([]);
  protected readonly isAdding = signal(false);

  protected readonly chosenName = computed(() => {
    const { supplier } = this.live.delivery();
    return this.suppliers().find(({ id }) => id === supplier?.id)?.name ?? supplier?.name ?? '';
  });
  protected readonly text = linkedSignal(this.chosenName);
  /** While the field shows the chosen one, all are offered; null is none. */
  protected readonly found = computed<readonly (Supplier | null)[]>(() => {
    const typed = this.text() === this.chosenName() ? '' : this.text();
    const found = findSuppliers(this.suppliers(), typed).slice(0, MOST_SHOWN);
    return typed ? found : [null, ...found];
  });

  constructor() {
    inject(SupplierService)
      .getAll()
      .subscribe({ next: suppliers => this.know(suppliers), error: () => {} });
  }

  /** A draft and a stored purchase know their supplier by name only. */
  private know(suppliers: readonly Supplier[]): void {
    this.suppliers.set(suppliers);
    const known = suppliers.find(({ id }) => id === this.live.delivery().supplier?.id);
    if (known) this.live.setSupplier(known);
  }

  /** Typing replaces the name of the one chosen before. */
  protected select(field: EventTarget | null): void {
    if (field instanceof HTMLInputElement) field.select();
  }

  protected choose(supplier: Supplier | null): void {
    if (supplier) this.live.chooseSupplier(supplier);
    else this.live.setSupplier(null);
    this.text.set(supplier?.name ?? '');
    this.chosen.emit();
  }

  protected add(supplier: Supplier): void {
    this.isAdding.set(false);
    this.suppliers.update(suppliers => [...suppliers, supplier]);
    this.choose(supplier);
  }
}
