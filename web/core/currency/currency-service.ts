import { Injectable, computed, inject, signal } from '@angular/core';
import { type Observable, distinctUntilChanged, firstValueFrom } from 'rxjs';
import { currencyInfo, normalizeCode, strongerCurrency } from '../../../domain/currencies.ts';
import {
  type ExtraCurrency,
  type SentRate,
  type ShopCurrencies,
  convert,
  convertToday,
  decimalsOf,
  formatMoney,
  isShopCurrency,
  isStrongCurrency,
  isZeroIn,
  otherCurrency,
  rateFor,
  rateMeant,
  rateUnitFor,
  round6,
  shopCurrencyCodes,
  signIn,
} from '../../../domain/money.ts';
import { type SharedRate, type ShopCurrenciesRecord } from '../../../domain/records/currency.ts';
import { ClientConfigService } from '../config/client-config-service.ts';
import { ApiService } from '../http/api-service.ts';
import { TranslationService } from '../i18n/translation-service.ts';
import { LiveValue } from '../live-value.ts';
import { localStore } from '../local-store.ts';
import { AuthService } from '../session/auth-service.ts';
import { sessionToken } from '../session/session.ts';
import { settleWithin } from '../settle-within.ts';
import { shopToday } from '../shop/shop-day.ts';
import { type OpenFxExposure, ltrIsolate, partyDebtTitle, partyDebtTodayLine } from './party-debt.ts';
import { pricingCurrency } from './pricing-currency.ts';
import { type HoldTest, RateHolds } from './rate-holds.ts';
import { isRate, storeCurrencies, storeRate, storedCurrencies, storedRate } from './stored-currencies.ts';

/** A currency code; the display currency is the one in which amounts are shown and typed. */
export type CurrencyMode = string;

type Code = string | null | undefined;
type Amount = number | null | undefined;

const RATE_DATE_KEY = 'currency_rate_date';
const SNOOZED_UNTIL_KEY = 'currency_rate_reminder_snooze_until';
const ANSWER_WITHIN = 3000;
const SNOOZE_FOR = 4 * 60 * 60 * 1000;

/** Asked for often, the currencies are mostly the same: what somebody types in a form isn't to start anew. */
const equal = (before: unknown, now: unknown): boolean => JSON.stringify(before) === JSON.stringify(now);

/**
 * The shop's currencies, their rates and the display currency. Every amount is converted and written by the rules of
 * domain/money.ts; views that call these operations follow each change by themselves.
 */
@Injectable({ providedIn: 'root' })
export class CurrencyService {
  private readonly api = inject(ApiService);
  private readonly auth = inject(AuthService);
  private readonly config = inject(ClientConfigService);
  private readonly translation = inject(TranslationService);

  private readonly record = signal<ShopCurrenciesRecord | null>(storedCurrencies(), { equal });
  /** Third currencies whose rates somebody works with, whatever the record says by now. */
  private readonly heldExtras = signal<readonly ExtraCurrency[]>([], { equal });
  private readonly rate = new LiveValue(storedRate() || 1);
  private readonly pendingRate = new LiveValue<number | null>(null);
  private readonly holds = new RateHolds();
  private server: SharedRate | null = null;
  private refreshing: Promise<void> | null = null;

  private readonly recordedShop = computed<ShopCurrencies>(() => {
    const { baseCurrency, secondCurrency, rateUnit, extra, decimals } = this.record() ?? this.configured();
    const second = secondCurrency || null;
    return {
      base: baseCurrency,
      second,
      rate: this.rate.value,
      rateUnit: rateUnit || (second && strongerCurrency(baseCurrency, second)),
      extras: second && this.isMultiCurrencyAllowed() ? extra : [],
      decimals,
    };
  });

  /** The shop's currencies and rates as the rules of domain/money.ts take them. */
  readonly shop = computed<ShopCurrencies>(
    () => {
      const shop = this.recordedShop();
      const held = this.heldExtras();
      if (!held.length) return shop;
      return {
        ...shop,
        extras: shop.extras.map(extra => held.find(({ code }) => code === extra.code) ?? extra),
      };
    },
    { equal },
  );

  /** The same with the newest rates, also while somebody holds the old ones. */
  readonly latestShop = computed<ShopCurrencies>(() => {
    const shop = this.recordedShop();
    return { ...shop, rate: this.pendingRate.value ?? shop.rate };
  });

  /** What the user chose last; the shop may not have that currency (any more). */
  private chosenMode = localStore.text('currency_mode');
  private readonly mode = new LiveValue<CurrencyMode>(this.usableMode());

  constructor() {
    this.config.configChanged.subscribe(() => this.settleMode());
    this.auth.currentUser$
      .pipe(distinctUntilChanged((a, b) => a?.id === b?.id))
      .subscribe(user => user && void this.loadShopCurrencies().catch(() => {}));
  }

  // The shop's currencies

  getBaseCurrency(): string {
    return this.shop().base;
  }

  getShopCurrencies(): string[] {
    return shopCurrencyCodes(this.shop());
  }

  getExtraCurrencies(): string[] {
    return this.shop().extras.map(({ code }) => code);
  }

  otherCurrency(code: Code): string | null {
    return otherCurrency(this.shop(), code);
  }

  isShopCurrency(code: Code): boolean {
    return isShopCurrency(this.shop(), code);
  }

  isExtraCurrency(code: Code): boolean {
    return this.shop().extras.some(currency => currency.code === code);
  }

  isStrongCurrency(code: Code): boolean {
    return isStrongCurrency(this.shop(), code);
  }

  isWholeUnitCurrency(code: Code): boolean {
    return currencyInfo(code)?.wholeUnits ?? false;
  }

  isMultiCurrencyAllowed(): boolean {
    return this.config.isFeatureEnabled('multiCurrency');
  }

  isMultiCurrencyEnabled(): boolean {
    return this.isMultiCurrencyAllowed() && !!this.shop().second;
  }

  currencyName(code: string, arabic = true): string {
    const info = currencyInfo(code);
    return (arabic ? info?.nameAr : info?.nameEn) ?? code;
  }

  currencySymbol(code: Code, arabic = true): string {
    const info = currencyInfo(code);
    return (arabic ? info?.symbolAr : info?.symbolEn) ?? code ?? '';
  }

  /** Takes over what the backend says about the shop's currencies, and keeps it for a start without an answer. */
  setShopCurrencies(record: ShopCurrenciesRecord): void {
    storeCurrencies(record);
    this.heldExtras.set(this.holds.isHeld() ? this.shop().extras.filter(({ rate }) => rate) : []);
    this.record.set(record);
    this.settleMode();
  }

  /** The base and second currency, known before anyone signs in. */
  setMainCurrencies(main: Pick<ShopCurrenciesRecord, 'baseCurrency' | 'secondCurrency' | 'rateUnit'>): void {
    const { extra, decimals } = this.record() ?? this.configured();
    this.setShopCurrencies({ ...main, extra, decimals });
  }

  async loadShopCurrencies(): Promise<void> {
    this.setShopCurrencies(await firstValueFrom(this.api.get<ShopCurrenciesRecord>('/currencies')));
  }

  /** Makes sure of a currency before prices in it are shown: it may have been added on another computer. */
  async learn(codes: Iterable<string | null>): Promise<void> {
    if ([...codes].some(code => code && !this.isShopCurrency(code)) && sessionToken()) {
      await this.loadShopCurrencies();
      await this.refreshSharedRate();
    }
  }

  // The display currency

  /** Gives the display currency at once and then each one that is set. */
  getMode(): Observable<CurrencyMode> {
    return this.mode.changes;
  }

  getModeValue(): CurrencyMode {
    return this.mode.value;
  }

  /** Only for now: the next start of the screens shows the currency from before again. */
  setMode(code: CurrencyMode, { isForNow = false } = {}): void {
    this.chosenMode = code;
    if (!isForNow) localStore.write('currency_mode', code);
    this.mode.set(code);
  }

  private settleMode(): void {
    const mode = this.usableMode();
    if (mode !== this.mode.value) this.mode.set(mode);
  }

  private usableMode(): CurrencyMode {
    const { chosenMode } = this;
    return chosenMode && this.isMultiCurrencyEnabled() && this.isShopCurrency(chosenMode)
      ? chosenMode
      : this.getBaseCurrency();
  }

  // Rates

  /** The rate between base and second currency; 1 until one is known. */
  getRate(): Observable<number> {
    return this.rate.changes;
  }

  getRateValue(): number {
    return this.rate.value;
  }

  /** The currency that the shared rate is quoted per. */
  getRateUnit(): string {
    return this.rateUnitFor(this.shop().second);
  }

  /** The other side of the shared rate's pair. */
  getRateQuoteCurrency(): string | null {
    const { base, second } = this.shop();
    return second ? (this.getRateUnit() === base ? second : base) : null;
  }

  rateFor(code: Code): number {
    return rateFor(this.shop(), code);
  }

  rateUnitFor(code: Code): string {
    return rateUnitFor(this.shop(), code);
  }

  /** The rate that goes with a request for figures in a currency. */
  rateForDisplay(code: Code): number {
    return this.isExtraCurrency(code) ? this.rateFor(code) : this.getRateValue();
  }

  /** The shared rate, for a request whose amounts may be in any currency. */
  sharedRate() {
    return { currencyRate: this.getRateValue(), rateOf: this.shop().second } satisfies SentRate;
  }

  isRateEverSet(): boolean {
    return storedRate() > 0;
  }

  isRateKnown(): boolean {
    return this.isRateEverSet() || this.rate.value !== 1;
  }

  /** Whether amounts of a currency can be brought to the base currency. */
  hasRate(code: string): boolean {
    return code === this.shop().second ? this.isRateKnown() : this.rateFor(code) > 0;
  }

  isRateSetToday(): boolean {
    return localStore.text(RATE_DATE_KEY) === shopToday();
  }

  isRateReminderSnoozed(): boolean {
    return Number(localStore.text(SNOOZED_UNTIL_KEY)) > Date.now();
  }

  /** The reminder was put off, and the rate hasn't been set since. */
  hasRateSnoozeEnded(): boolean {
    return !!localStore.text(SNOOZED_UNTIL_KEY) && !this.isRateReminderSnoozed();
  }

  snoozeRateReminder(): void {
    localStore.write(SNOOZED_UNTIL_KEY, Date.now() + SNOOZE_FOR);
  }

  /** Saves a new shared rate for the whole shop; false when the backend didn't take it. */
  async setRate(rate: number): Promise<boolean> {
    if (!isRate(rate)) return false;
    try {
      if (sessionToken()) await firstValueFrom(this.api.set('/exchange-rate-settings', 'rate', rate));
    } catch {
      return false;
    }
    this.takeTodaysRate(rate);
    return true;
  }

  /** The shop's rate holds today, too: the one it has by now, whatever is shown here. False when nothing answered. */
  async keepRate(): Promise<boolean> {
    try {
      const { rate, source } = await firstValueFrom(this.api.get<SharedRate>('/exchange-rate-settings'));
      if (source !== 'SETTING' || !isRate(rate)) return await this.setRate(this.latestShop().rate);
      this.takeTodaysRate(rate);
      return true;
    } catch {
      return false;
    }
  }

  private takeTodaysRate(rate: number): void {
    this.takeRate(rate);
    localStore.write(RATE_DATE_KEY, shopToday());
    localStore.remove(SNOOZED_UNTIL_KEY);
  }

  async saveExtraRate(code: string, rate: number): Promise<void> {
    const path = `/currencies/${encodeURIComponent(code)}/rate`;
    const saved = await firstValueFrom(this.api.set<Partial<ExtraCurrency> | null>(path, 'rate', rate));
    const record = this.record() ?? this.configured();
    const extra = record.extra.map(currency =>
      currency.code === code ? { ...currency, rate: saved?.rate ?? rate } : currency,
    );
    this.setShopCurrencies({ ...record, extra });
    this.heldExtras.update(held => held.filter(currency => currency.code !== code));
  }

  /** A rate that came from the backend while somebody held the old one. */
  getPendingSharedRate(): Observable<number | null> {
    return this.pendingRate.changes;
  }

  /** While `test` answers true, rates from the backend wait. Answers the function that ends the hold. */
  registerRateHold(owner: string, test: HoldTest): () => void {
    return this.holds.register(owner, test);
  }

  /** Takes over the rates that wait, unless somebody holds the old ones. Answers whether the shared one did. */
  adoptPendingSharedRate(): boolean {
    if (this.holds.isHeld()) return false;
    this.heldExtras.set([]);
    const rate = this.pendingRate.value;
    if (rate === null) return false;
    this.takeRate(rate);
    return true;
  }

  getServerRateSource(): SharedRate['source'] | null {
    return this.server?.source ?? null;
  }

  getServerRateValue(): number | null {
    return this.server?.rate ?? null;
  }

  /** Asks the backend for the shop's rates. Never fails, and doesn't keep its caller waiting for a slow answer. */
  async refreshSharedRate(): Promise<void> {
    if (!this.isMultiCurrencyAllowed() || !sessionToken()) return;
    this.refreshing ??= this.readSharedRate().finally(() => (this.refreshing = null));
    await settleWithin(ANSWER_WITHIN, this.refreshing);
  }

  private async readSharedRate(): Promise<void> {
    // The second currency may have been added on another computer.
    await this.loadShopCurrencies().catch(() => {});
    if (!this.isMultiCurrencyEnabled()) return;
    const server = await firstValueFrom(this.api.get<SharedRate>('/exchange-rate-settings'));
    this.server = server;
    if (isRate(server.rate) && (server.source === 'SETTING' || !this.isRateEverSet())) {
      this.offerRate(server.rate);
    } else if (
      this.isRateKnown() &&
      server.source === 'NONE' &&
      this.isRateSetToday() &&
      this.auth.hasRole('ADMIN')
    ) {
      await firstValueFrom(this.api.set('/exchange-rate-settings', 'rate', this.getRateValue()));
    }
  }

  private offerRate(rate: number): void {
    if (rate === this.rate.value && this.isRateEverSet()) return this.pendingRate.set(null);
    this.pendingRate.set(rate);
    this.adoptPendingSharedRate();
  }

  private takeRate(rate: number): void {
    storeRate(rate);
    if (this.pendingRate.value !== null) this.pendingRate.set(null);
    this.rate.set(rate);
  }

  // Conversions; none of them rounds

  /** An amount in `from` expressed in `to`, one of them the base currency. */
  baseToDisplayValue(amount: number, from: string, to: string, rate: number): number {
    return this.convertAt(rate, amount, from, to);
  }

  /** The way back with the same arguments: an amount in `code` expressed in `base`. */
  displayToBaseValue(amount: number, base: string, code: string, rate: number): number {
    return this.convertAt(rate, amount, code, base);
  }

  private convertAt(rate: number, amount: number, from: string, to: string): number {
    const shop = this.shop();
    const code = from === shop.base ? to : from;
    return convert(shop, amount, from, to, rateMeant(shop, code, rate, code));
  }

  pricingToBase(price: number, pricing: Code): number {
    return this.productPriceToCurrency(price, pricing, this.getBaseCurrency());
  }

  productPriceToDisplay(price: number, pricing: Code): number {
    return this.productPriceToCurrency(price, pricing, this.getModeValue());
  }

  displayToProductPrice(amount: number, pricing: Code): number {
    return this.currencyToProductPrice(amount, pricing, this.getModeValue());
  }

  productPriceToCurrency(price: number, pricing: Code, code: string): number {
    return convertToday(this.shop(), price, pricingCurrency(this.shop(), pricing), code);
  }

  currencyToProductPrice(amount: number, pricing: Code, code: string): number {
    return convertToday(this.shop(), amount, code, pricingCurrency(this.shop(), pricing));
  }

  // Rounding and signs

  /** 10 to the power of the currency's decimals. */
  displayRoundingFactor(code: Code): number {
    return 10 ** decimalsOf(this.shop(), code);
  }

  roundForBaseStorage(amount: number): number {
    return round6(amount);
  }

  baseAmountSign(amount: number, code: string = this.getBaseCurrency()): -1 | 0 | 1 {
    return signIn(this.shop(), amount, code);
  }

  isBaseAmountEffectivelyZero(amount: number): boolean {
    return isZeroIn(this.shop(), amount, this.getBaseCurrency());
  }

  isDisplayAmountEffectivelyZero(amount: number): boolean {
    return isZeroIn(this.shop(), amount, this.getModeValue());
  }

  // Texts of amounts; `exact` keeps to the currency's own decimals

  /** A base amount in the display currency. */
  format(baseAmount: Amount, exact = false): string {
    return this.formatInMode(this.fromBase(baseAmount, this.getModeValue()), exact);
  }

  formatBase(amount: Amount, exact = false): string {
    return this.formatInCurrency(amount, this.getBaseCurrency(), exact);
  }

  formatInMode(amount: Amount, exact = false): string {
    return this.formatInCurrency(amount, this.getModeValue(), exact);
  }

  formatInCurrency(amount: Amount, code: string, exact = false): string {
    return formatMoney(this.shop(), amount ?? 0, code, this.translation.language(), exact);
  }

  formatProductPrice(price: Amount, pricing: Code): string {
    return this.formatInMode(this.productPriceToDisplay(price ?? 0, pricing));
  }

  /** A balance in the currency it arose in, when there is one, else in the currency its party prefers. */
  formatBalanceExact(baseAmount: Amount, own: Amount, ownCurrency: Code, preferred: Code): string {
    if (own != null && currencyInfo(ownCurrency))
      return this.formatInCurrency(own, normalizeCode(ownCurrency), true);
    const code = preferred && this.isShopCurrency(preferred) ? preferred : this.getBaseCurrency();
    return this.formatInCurrency(this.fromBase(baseAmount, code), code, true);
  }

  formatPartyDebt(amount: Amount): string {
    return this.formatBase(Math.abs(amount ?? 0), true);
  }

  partyDebtTodayLine(amount: number): string | null {
    return partyDebtTodayLine(this.shop(), amount, this.translation.language());
  }

  partyDebtTitle(
    balance: number,
    exposures: readonly OpenFxExposure[] | null | undefined,
    translate: (key: string) => string = key => this.translation.instant(key),
  ): string {
    return partyDebtTitle(this.shop(), balance, exposures ?? [], this.translation.language(), translate);
  }

  ltr(text: string): string {
    return ltrIsolate(text);
  }

  private fromBase(amount: Amount, code: string): number {
    return convertToday(this.shop(), amount ?? 0, this.getBaseCurrency(), code);
  }

  /** What the build says, until the backend has said something. */
  private configured(): ShopCurrenciesRecord {
    const { baseCurrency, secondCurrency, rateUnitCurrency } = this.config.get();
    return {
      baseCurrency: normalizeCode(baseCurrency) || 'USD',
      secondCurrency: normalizeCode(secondCurrency) || undefined,
      rateUnit: normalizeCode(rateUnitCurrency) || undefined,
      extra: [],
      decimals: {},
    };
  }
}
