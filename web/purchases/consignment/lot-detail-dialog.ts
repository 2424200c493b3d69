import { DecimalPipe } from '@angular/common';
import { Component, type OnInit, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import {
  type ConsignmentLot,
  type ConsignmentLotItem,
  type ConsignmentSettlementPreview,
} from '../../../domain/records/consignment.ts';
import { ConsignmentService } from '../../api/consignment-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Edit } from '../../core/http/edit.ts';
import { Sending } from '../../core/http/sending.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { Spinner } from '../../core/ui/spinner.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { STATUS_BADGES, soldOf } from './lots.ts';
import { ConsignmentTerms, type Terms, asUpdate } from './terms.ts';
import { consignmentTexts } from './texts.ts';

const termsOf = ({ commissionType, commissionValue, notes }: ConsignmentLot): Terms => ({
  commissionType,
  commissionValue,
  notes: notes ?? '',
});

/** What became of a lot's goods and money. What was agreed can be changed while the lot is open. */
@Component({
  selector: 'app-consignment-lot-detail-modal',
  imports: [CheckedForm, ConsignmentTerms, DayPipe, DecimalPipe, Dialog, Spinner, UnitLabelPipe],
  templateUrl: './lot-detail-dialog.html',
})
export class ConsignmentLotDetailDialog implements OnInit {
  readonly lot = input.required<ConsignmentLot>();
  readonly updated = output();
  readonly closed = output();

  private readonly service = inject(ConsignmentService);
  private readonly currency = inject(CurrencyService);

  protected readonly t = injectTexts(consignmentTexts);
  protected readonly soldOf = soldOf;
  protected readonly badges = STATUS_BADGES;
  protected readonly sending = new Sending();
  protected readonly isEditing = signal(false);
  protected readonly isLoading = signal(true);
  protected readonly financials = signal<ConsignmentSettlementPreview | null>(null);
  protected readonly terms = linkedSignal(() => termsOf(this.lot()));
  private readonly edit = computed(
    () =>
      new Edit(this.lot(), (lot: ConsignmentLot) => asUpdate(termsOf(lot)), [
        { fields: ['commissionValue', 'commissionType'], label: this.t('consignmentCommission') },
        { fields: ['notes'], label: this.t('notes') },
      ]),
  );

  ngOnInit(): void {
    this.service.previewSettlement(this.lot().id).subscribe({
      next: financials => {
        this.financials.set(financials);
        this.isLoading.set(false);
      },
      error: () => this.isLoading.set(false),
    });
  }

  protected readonly money = (amount: number): string => this.currency.formatBase(amount);

  protected isBelowReference({ averageSoldPrice, referencePrice }: ConsignmentLotItem): boolean {
    return averageSoldPrice! < (referencePrice ?? 0);
  }

  protected stopEditing(): void {
    this.terms.set(termsOf(this.lot()));
    this.sending.error.set('');
    this.isEditing.set(false);
  }

  protected save(): void {
    this.sending.send(
      this.service.updateLot(this.lot().id, this.edit(), asUpdate(this.terms())),
      () => this.updated.emit(),
      error => errorText(error, this.t('consignmentLotSaveFailed')),
    );
  }
}
