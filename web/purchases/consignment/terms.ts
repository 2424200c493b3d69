import { Component, computed, inject, model } from '@angular/core';
import { type CommissionType, type ConsignmentLotUpdate } from '../../../domain/records/consignment.ts';
import { CurrencyLabelPipe } from '../../core/currency/currency-label.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { COMMISSIONS, COMMISSION_TYPES } from './lots.ts';
import { consignmentTexts } from './texts.ts';

/** What was agreed with the supplier, as it is typed. */
export interface Terms {
  commissionType: CommissionType;
  commissionValue: number | null;
  notes: string;
}

export const asUpdate = ({ commissionType, commissionValue, notes }: Terms): ConsignmentLotUpdate => ({
  commissionType,
  commissionValue: commissionValue ?? 0,
  ...(notes.trim() && { notes: notes.trim() }),
});

/** The fields of a lot that can still change while it is open. */
@Component({
  selector: 'app-consignment-terms',
  imports: [CurrencyLabelPipe, FieldProblem, NumberField],
  template: `
    <label class="field">
      <span class="required">{{ t('consignmentCommissionType') }}</span>
      <select #type (change)="change({ commissionType: $any(type.value) })">
        @for (each of types; track each) {
          <option [value]="each" [selected]="each === terms().commissionType">{{ t(labels[each]) }}</option>
        }
      </select>
    </label>
    <label class="field" [problem]="problem()">
      <span class="required">{{ t('consignmentCommissionValue') }}</span>
      <span class="input with-parts">
        <input [appNumber]="terms().commissionValue" (typed)="change({ commissionValue: $event })" />
        <span>{{ terms().commissionType === 'PERCENTAGE' ? '%' : (base | currencyLabel) }}</span>
      </span>
    </label>
    <ng-content />
    <label class="field wide">
      <span>{{ t('notes') }}</span>
      <textarea
        #notes
        rows="2"
        maxlength="1000"
        [value]="terms().notes"
        (input)="change({ notes: notes.value })"
      ></textarea>
    </label>
  `,
  styles: `
    :host {
      display: contents;
    }

    .wide {
      grid-column: 1 / -1;
    }
  `,
})
export class ConsignmentTerms {
  readonly terms = model.required<Terms>();

  protected readonly t = injectTexts(consignmentTexts);
  protected readonly base = inject(CurrencyService).getBaseCurrency();
  protected readonly types = COMMISSION_TYPES;
  protected readonly labels = COMMISSIONS;

  protected readonly problem = computed(() => {
    const { commissionType, commissionValue } = this.terms();
    if ((commissionValue ?? -1) < 0) return this.t('fieldRequired');
    const isTooHigh = commissionType === 'PERCENTAGE' && commissionValue! > 100;
    return isTooHigh ? this.t('consignmentCommissionTooHigh') : '';
  });

  protected change(change: Partial<Terms>): void {
    this.terms.update(terms => ({ ...terms, ...change }));
  }
}
