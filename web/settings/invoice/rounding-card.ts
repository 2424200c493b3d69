import { Component, inject, linkedSignal } from '@angular/core';
import { roundingCapFor } from '../../../domain/pricing.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { RoundingSettingsService } from '../../core/currency/rounding-settings-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { Icon } from '../../core/ui/icon.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { CardWork } from '../screen/card-work.ts';
import { SettingsCard } from '../screen/settings-card.ts';
import { invoiceTexts } from './texts.ts';

/** For shops without extra currencies; those set a cap for each currency. */
@Component({
  selector: 'app-rounding-card',
  imports: [CheckedForm, FieldProblem, Icon, NumberField, SettingsCard],
  template: `
    <app-settings-card
      icon="coins"
      [heading]="t('roundingSettingsSection')"
      [text]="t('roundingSettingsDesc')"
      [work]="work"
    >
      <form class="fields" appCheckedForm (submitted)="save()">
        @for (cap of caps; track cap.label) {
          <label class="field" [problem]="isCap(cap.value()) ? '' : t('fieldRequired')">
            <span>{{ t(cap.label) }}</span>
            <input [appNumber]="cap.value()" (typed)="cap.value.set($event)" />
            <small>{{ t('roundingCapUnlimitedHint') }}</small>
          </label>
        }
        <div class="buttons wide">
          <button class="button primary" [disabled]="!work.canSave()">
            <svg icon="save"></svg>{{ t('saveSettings') }}
          </button>
        </div>
      </form>
    </app-settings-card>
  `,
})
export class RoundingCard {
  private readonly service = inject(RoundingSettingsService);
  private readonly currency = inject(CurrencyService);

  protected readonly t = injectTexts(invoiceTexts);
  protected readonly work = new CardWork();
  private readonly capUsd = linkedSignal<number | null>(() => this.capInForce(true));
  private readonly capSyp = linkedSignal<number | null>(() => this.capInForce(false));
  protected readonly caps = [
    { label: 'roundingCapUsdLabel', value: this.capUsd },
    { label: 'roundingCapSypLabel', value: this.capSyp },
  ] as const;

  constructor() {
    void this.work.load(
      async () => void (await this.service.get()),
      () => this.t('roundingSettingsLoadFailed'),
    );
  }

  private capInForce(isStrong: boolean): number {
    const settings = this.service.settings();
    if (!settings) return 0;
    const code = this.currency
      .getShopCurrencies()
      .find(code => this.currency.isStrongCurrency(code) === isStrong);
    return roundingCapFor(settings, code ?? '', isStrong);
  }

  protected isCap(value: number | null): value is number {
    return value !== null && value >= 0;
  }

  protected save(): Promise<void> {
    return this.work.save(
      async () => {
        // Caps of single currencies, set beside their rates, would win over these.
        await this.service.save({ capUsd: this.capUsd()!, capSyp: this.capSyp()!, caps: {} });
        return this.t('roundingSettingsSaved');
      },
      () => this.t('roundingSettingsSaveFailed'),
    );
  }
}
