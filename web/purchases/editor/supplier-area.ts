import { Component, inject, output, signal } from '@angular/core';
import { type Supplier } from '../../../domain/records/party.ts';
import { SupplierService } from '../../api/supplier-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { ContactDialog } from '../../parties/shared/contact-dialog.ts';
import { SupplierChoice } from '../suppliers/supplier-choice.ts';
import { LiveDelivery } from './live-delivery.ts';
import { editorTexts } from './texts.ts';

/** The supplier of the purchase: found, added or left out. */
@Component({
  selector: 'app-supplier-area',
  imports: [Icon, ContactDialog, SupplierChoice],
  template: `
    <app-supplier-choice
      class="grow"
      inputId="purchase-supplier"
      [title]="t('supplierIsMerchantHint')"
      [suppliers]="suppliers()"
      [chosen]="live.delivery().supplier"
      [none]="t('noSupplier')"
      [placeholder]="t('searchSuppliers')"
      (picked)="choose($event)"
    />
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
      <app-contact-dialog
        kind="SUPPLIER"
        isBrief
        [asksCurrency]="false"
        (saved)="add($event)"
        (closed)="isAdding.set(false)"
      />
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
  protected readonly suppliers = signal<readonly Supplier[]>([]);
  protected readonly isAdding = signal(false);

  constructor() {
    inject(SupplierService)
      .getAll()
      .subscribe({ next: suppliers => this.know(suppliers), error: () => {} });
  }

  /** A draft and a stored purchase know their supplier by name only. */
  private know(suppliers: readonly Supplier[]): void {
    this.suppliers.set(suppliers);
    const known = suppliers.find(({ id }) => id === this.live.delivery().supplier?.id);
    if (known) this.live.completeSupplier(known);
  }

  protected choose(supplier: Supplier | null): void {
    if (supplier) this.live.chooseSupplier(supplier);
    else this.live.setSupplier(null);
    this.chosen.emit();
  }

  protected add(supplier: Supplier): void {
    this.isAdding.set(false);
    this.suppliers.update(suppliers => [...suppliers, supplier]);
    this.choose(supplier);
  }
}
