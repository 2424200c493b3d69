import { Component } from '@angular/core';
import { ShopCurrenciesSettingsWidget } from '../../core/currency/shop-currencies-settings.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { SettingsCard } from '../screen/settings-card.ts';
import { invoiceTexts } from './texts.ts';

@Component({
  selector: 'app-currencies-card',
  imports: [SettingsCard, ShopCurrenciesSettingsWidget],
  template: `
    <app-settings-card
      icon="banknote"
      [heading]="t('shopCurrenciesSection')"
      [text]="t('shopCurrenciesDesc')"
    >
      <app-shop-currencies-settings />
    </app-settings-card>
  `,
})
export class CurrenciesCard {
  protected readonly t = injectTexts(invoiceTexts);
}
