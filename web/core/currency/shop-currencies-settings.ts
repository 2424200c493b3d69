import {
  Component,
  type ElementRef,
  afterRenderEffect,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { CURRENCIES } from '../../../domain/currencies.ts';
import { parseTyped } from '../../../domain/digits.ts';
import { roundingCapFor } from '../../../domain/pricing.ts';
import { type RoundingSettings } from '../../../domain/records/settings.ts';
import { errorText } from '../http/api-error.ts';
import { ApiService } from '../http/api-service.ts';
import { TranslationService, injectTexts } from '../i18n/translation-service.ts';
import { NotificationService } from '../notifications/notification-service.ts';
import { Icon } from '../ui/icon.ts';
import { CurrencyService } from './currency-service.ts';
import { RateField } from './rate-field.ts';
import { RoundingSettingsService } from './rounding-settings-service.ts';
import { currencyTexts } from './texts.ts';

interface Row {
  code: string;
  rate: number | null;
  cap: string;
}

/** The currencies a shop works in: their rates, and how far each may be rounded at checkout. */
@Component({
  selector: 'app-shop-currencies-settings',
  imports: [Icon, RateField],
  templateUrl: './shop-currencies-settings.html',
  styleUrl: './shop-currencies-settings.css',
})
export class ShopCurrenciesSettingsWidget {
  private readonly api = inject(ApiService);
  private readonly notifications = inject(NotificationService);
  private readonly rounding = inject(RoundingSettingsService);
  private readonly translation = inject(TranslationService);
  protected readonly currency = inject(CurrencyService);

  protected readonly t = injectTexts(currencyTexts);
  protected readonly rows = signal<Row[]>([]);
  protected readonly busy = signal(true);
  protected readonly error = signal<string | null>(null);
  protected readonly newCode = signal('');
  protected readonly newRate = signal<number | null>(null);
  protected readonly available = computed(() =>
    CURRENCIES.filter(({ code }) => !this.rows().some(row => row.code === code)),
  );
  protected readonly canSave = computed(() =>
    this.rows().every(({ code, rate, cap }) => (this.isBase(code) || rate) && (parseTyped(cap) ?? -1) >= 0),
  );

  private readonly refusal = viewChild<ElementRef<HTMLElement>>('refusal');

  constructor() {
    // It stands below the list, far from the button that removes the first currency.
    afterRenderEffect(() => this.refusal()?.nativeElement.scrollIntoView({ block: 'center' }));
    // The caps can be saved beside this, too.
    effect(() => {
      const settings = this.rounding.settings();
      if (!settings) return;
      untracked(() =>
        this.rows.update(rows => rows.map(row => ({ ...row, cap: this.capOf(row.code, settings) }))),
      );
    });
    void this.run('currenciesNotLoaded', () => this.load());
  }

  protected isBase(code: string): boolean {
    return code === this.currency.getBaseCurrency();
  }

  protected name(code: string): string {
    return this.currency.currencyName(code, this.translation.language() === 'ar');
  }

  protected change(code: string, change: Partial<Row>): void {
    this.rows.update(rows => rows.map(row => (row.code === code ? { ...row, ...change } : row)));
  }

  protected add(): Promise<void> {
    return this.run('currenciesNotSaved', async () => {
      await firstValueFrom(this.api.post('/currencies', { code: this.newCode(), rate: this.newRate() }));
      this.newCode.set('');
      this.newRate.set(null);
      await this.loadBesideTyped();
    });
  }

  protected remove(code: string): Promise<void> {
    return this.run('currenciesNotSaved', async () => {
      await firstValueFrom(this.api.delete(`/currencies/${code}`));
      await this.loadBesideTyped();
    });
  }

  protected save(): Promise<void> {
    return this.run('currenciesNotSaved', async () => {
      for (const { code, rate } of this.rows()) {
        if (rate && rate !== this.knownRate(code)) await this.saveRate(code, rate);
      }
      await this.rounding.saveCaps(
        Object.fromEntries(this.rows().map(({ code, cap }) => [code, parseTyped(cap) ?? 0])),
      );
      this.notifications.showToast(this.t('currenciesSaved'), 'info');
    });
  }

  private async saveRate(code: string, rate: number): Promise<void> {
    if (this.currency.isExtraCurrency(code)) return this.currency.saveExtraRate(code, rate);
    if (!(await this.currency.setRate(rate))) throw new Error('The rate was not saved');
  }

  private async load(): Promise<void> {
    await this.currency.loadShopCurrencies();
    const [settings] = await Promise.all([this.rounding.get(), this.currency.refreshSharedRate()]);
    this.rows.set(this.currency.getShopCurrencies().map(code => this.known(code, settings)));
  }

  /** Rates and caps that aren't saved yet stay while a currency comes or goes. */
  private async loadBesideTyped(): Promise<void> {
    const settings = await this.rounding.get();
    const typed = this.rows().filter(({ code, rate, cap }) => {
      const known = this.known(code, settings);
      return rate !== known.rate || cap !== known.cap;
    });
    await this.load();
    this.rows.update(rows => rows.map(row => typed.find(({ code }) => code === row.code) ?? row));
  }

  private known(code: string, settings: RoundingSettings): Row {
    return { code, rate: this.knownRate(code), cap: this.capOf(code, settings) };
  }

  private capOf(code: string, settings: RoundingSettings): string {
    return String(roundingCapFor(settings, code, this.currency.isStrongCurrency(code)));
  }

  private knownRate(code: string): number | null {
    if (this.isBase(code)) return null;
    const isKnown = this.currency.isExtraCurrency(code) || this.currency.isRateKnown();
    return (isKnown && this.currency.rateFor(code)) || null;
  }

  /** One task at a time; a failure is told in the backend's words. */
  private async run(failure: keyof typeof currencyTexts, task: () => Promise<void>): Promise<void> {
    this.busy.set(true);
    this.error.set(null);
    try {
      await task();
    } catch (error) {
      this.error.set(errorText(error, this.t(failure)));
    }
    this.busy.set(false);
  }
}
