import { Injectable, computed, inject } from '@angular/core';
import { currencyLabel } from '../../core/currency/currency-label.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { TillModeService } from '../../core/device/till-mode-service.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { Confirm } from '../../core/ui/confirm.ts';
import { frameTexts } from '../texts.ts';

/** The choice of the currency in which the user sees and types amounts. */
@Injectable({ providedIn: 'root' })
export class DisplayCurrency {
  private readonly currency = inject(CurrencyService);
  private readonly confirm = inject(Confirm);
  private readonly permissions = inject(PermissionsService);
  private readonly tillMode = inject(TillModeService);
  private readonly translation = inject(TranslationService);
  private readonly t = injectTexts(frameTexts);

  readonly isOffered = computed(() => this.currency.isMultiCurrencyEnabled() && !this.tillMode.locked);
  /** Without a rate, nobody but an administrator may leave the base currency. */
  readonly isRateMissing = computed(
    () =>
      !this.permissions.isAdmin() && this.currency.isMultiCurrencyEnabled() && !this.currency.isRateKnown(),
  );

  async choose(code: string): Promise<void> {
    if (code === this.currency.getModeValue()) return;
    if (this.isRateMissing() && code !== this.currency.getBaseCurrency()) return;
    const t = this.t;
    const label = currencyLabel(code, this.translation);
    const sure = await this.confirm.ask({
      title: t('changeCurrencyMode'),
      text: `${t('changeCurrencyModeHint')}\n\n${t('changeCurrencyModeInfoPre')} ${label}. ${t('changeCurrencyModeInfoPost')}`,
    });
    if (sure) this.currency.setMode(code);
  }
}
