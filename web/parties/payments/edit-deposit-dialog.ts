import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { isoDate } from '../../../domain/business-day.ts';
import { type Shareholder, type ShareholderTransaction } from '../../../domain/records/shareholders.ts';
import { ShareholderService } from '../../accounting/shared/shareholder-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Sending } from '../../core/http/sending.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { AmountField } from '../../core/recording/amount-field.ts';
import { NotesField } from '../../core/recording/notes-field.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { DateField } from '../../core/ui/date-field.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { paymentTexts } from './texts.ts';

/** Puts right what was recorded of an owner's deposit. */
@Component({
  selector: 'app-edit-deposit-dialog',
  imports: [AmountField, CheckedForm, DateField, Dialog, FieldProblem, NotesField],
  template: `
    <app-dialog [heading]="t('editDepositTitle')" [busy]="sending.isBusy()" (closed)="closed.emit()">
      <form id="deposit" class="stack" appCheckedForm (submitted)="save()">
        @if (sending.error()) {
          <p class="banner danger" role="alert">{{ sending.error() }}</p>
        }
        <app-amount-field
          [label]="t('amount')"
          [currencies]="choices()"
          [(amount)]="amount"
          [(currency)]="currency"
        />
        <div class="field" [problem]="dateProblem()">
          <label class="required" for="deposit-date">{{ t('depositDate') }}</label>
          <app-date-field inputId="deposit-date" [max]="today" [(value)]="date" />
        </div>
        <label class="field" [problem]="partnerId() ? '' : t('fieldRequired')">
          <span class="required">{{ t('partner') }}</span>
          <select #partner (change)="partnerId.set(+partner.value)">
            @for (owner of partners(); track owner.id) {
              <option [value]="owner.id" [selected]="owner.id === partnerId()">{{ owner.name }}</option>
            }
          </select>
        </label>
        <app-notes-field [(text)]="notes" />
      </form>
      <footer>
        <button type="button" class="button" (click)="closed.emit()">{{ t('cancel') }}</button>
        <button form="deposit" class="button primary">
          {{ sending.isBusy() ? t('saving') + '…' : t('saveChanges') }}
        </button>
      </footer>
    </app-dialog>
  `,
})
export class EditDepositDialog {
  readonly deposit = input.required<ShareholderTransaction>();
  readonly partners = input.required<readonly Shareholder[]>();
  readonly saved = output();
  readonly closed = output();

  private readonly service = inject(ShareholderService);
  private readonly currencies = inject(CurrencyService);

  protected readonly t = injectTexts(paymentTexts);
  protected readonly sending = new Sending();
  protected readonly today = isoDate(new Date());

  protected readonly amount = linkedSignal<number | null>(() => this.deposit().totalAmount);
  protected readonly currency = linkedSignal(
    () => this.deposit().currencyMode || this.currencies.getBaseCurrency(),
  );
  protected readonly notes = linkedSignal(() => this.deposit().notes ?? '');
  protected readonly partnerId = linkedSignal(() => this.deposit().shareholderId);
  protected readonly date = linkedSignal(() => this.deposit().transactionDate.slice(0, 10) || this.today);

  /** The shop may have given up the currency of the deposit. */
  protected readonly choices = computed(() => {
    const own = this.deposit().currencyMode || this.currencies.getBaseCurrency();
    return [...new Set([...this.currencies.getShopCurrencies(), own])];
  });
  protected readonly dateProblem = computed(() => {
    if (!this.date()) return this.t('fieldRequired');
    return this.date() > this.today ? this.t('depositDateInFuture') : '';
  });

  protected save(): void {
    const { id, shareholderId } = this.deposit();
    const edit = {
      amount: this.amount()!,
      currencyMode: this.currency(),
      currencyRate: this.currencies.rateFor(this.currency()),
      notes: this.notes().trim() || undefined,
      shareholderId: this.partnerId(),
      transactionDate: this.date(),
    };
    this.sending.send(
      this.service.editTransaction(shareholderId, id, edit),
      () => this.saved.emit(),
      error => errorText(error, this.t('errorSavingDepositEdit')),
    );
  }
}
