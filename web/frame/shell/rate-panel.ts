import { Component, computed, inject, output, signal } from '@angular/core';
import { rateComma } from '../../../domain/currencies.ts';
import { parseAmount } from '../../../domain/digits.ts';
import { CurrencyLabelPipe } from '../../core/currency/currency-label.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { selectText } from '../../core/ui/select-text.ts';
import { isImplausibleRate } from '../first-run/rate-prompt-rules.ts';
import { frameTexts } from '../texts.ts';
import { DisplayCurrency } from './display-currency.ts';
import { type RateDraft, rateChanges } from './rate-changes.ts';

const textOf = (rate: number): string =>
  rate > 0 ? rate.toLocaleString('en-US', { maximumFractionDigits: 6 }) : '';

/** Shows the shop's exchange rates; an administrator corrects them here. */
@Component({
  selector: 'app-rate-panel',
  imports: [CurrencyLabelPipe],
  templateUrl: './rate-panel.html',
  styleUrl: './rate-panel.css',
})
export class RatePanel {
  readonly saved = output();
  readonly closed = output();

  protected readonly currency = inject(CurrencyService);
  protected readonly display = inject(DisplayCurrency);
  protected readonly isAdmin = inject(PermissionsService).isAdmin();
  protected readonly t = injectTexts(frameTexts);
  protected readonly selectText = selectText;
  protected readonly error = signal<'rateMustBePositive' | 'rateSaveFailed' | null>(null);
  protected readonly saving = signal(false);
  /** A rate that is far from the last one has to be accepted first: mostly a 0 is missing. */
  protected readonly isDoubted = signal(false);
  protected readonly note = computed<keyof typeof frameTexts | null>(() => {
    if (this.isAdmin) return null;
    return this.display.isRateMissing() ? 'exchangeRateUnknownNote' : 'exchangeRateReadOnlyNote';
  });

  protected readonly rows = [
    {
      code: '',
      unit: this.currency.getRateUnit(),
      quote: this.currency.getRateQuoteCurrency(),
      current: this.currency.getRateValue(),
    },
    ...this.currency.getExtraCurrencies().map(code => {
      const unit = this.currency.rateUnitFor(code);
      const quote = unit === code ? this.currency.getBaseCurrency() : code;
      return { code, unit, quote, current: this.currency.rateFor(code) };
    }),
  ].map(row => ({ ...row, text: signal(textOf(row.current)), comma: rateComma(row.unit, row.quote) }));

  protected type(row: (typeof this.rows)[number], text: string): void {
    row.comma.watch(text);
    row.text.set(text);
    this.error.set(null);
    this.isDoubted.set(false);
  }

  protected async save(event: Event): Promise<void> {
    event.preventDefault();
    if (!this.isAdmin || this.saving()) return;
    const changes = rateChanges(
      this.rows.map((row): RateDraft => {
        const text = row.text();
        const typed =
          text === textOf(row.current) && row.current > 0 ? row.current : parseAmount(row.comma.read(text));
        return { code: row.code, current: row.current, text, typed };
      }),
    );
    if (!changes) return this.error.set('rateMustBePositive');
    const isFarOff = changes.some(({ code, rate }) =>
      isImplausibleRate(rate, this.rows.find(row => row.code === code)!.current),
    );
    if (isFarOff && !this.isDoubted()) return this.isDoubted.set(true);
    this.saving.set(true);
    this.error.set(null);
    try {
      for (const { code, rate } of changes) {
        if (code) await this.currency.saveExtraRate(code, rate);
        else if (!(await this.currency.setRate(rate))) throw new Error('The rate was not saved');
      }
      if (changes.some(({ code }) => !code)) this.saved.emit();
      this.closed.emit();
    } catch {
      this.error.set('rateSaveFailed');
    } finally {
      this.saving.set(false);
    }
  }
}
