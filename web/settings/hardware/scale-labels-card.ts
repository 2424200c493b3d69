import { Component, inject, signal } from '@angular/core';
import { latinDigits } from '../../../domain/digits.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { Icon } from '../../core/ui/icon.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { type ScaleSettings } from '../../devices/shared/scale-label.ts';
import { ScaleSettingsService } from '../../devices/shared/scale-settings-service.ts';
import { CardWork } from '../screen/card-work.ts';
import { SettingsCard } from '../screen/settings-card.ts';
import { hardwareTexts } from './texts.ts';

/** How the labels of the shop's scale are read on this device. */
@Component({
  selector: 'app-scale-labels-card',
  imports: [CheckedForm, FieldProblem, Icon, NumberField, SettingsCard],
  templateUrl: './scale-labels-card.html',
})
export class ScaleLabelsCard {
  private readonly service = inject(ScaleSettingsService);

  protected readonly t = injectTexts(hardwareTexts);
  protected readonly work = new CardWork(() => [
    this.settings(),
    this.prefixes(),
    this.numbers.map(({ value }) => value()),
  ]);
  protected readonly settings = signal(this.service.get());
  protected readonly prefixes = signal(this.settings().prefixes.join(','));
  private readonly pluDigits = signal<number | null>(this.settings().pluDigits);
  private readonly valueDigits = signal<number | null>(this.settings().valueDigits);
  private readonly decimalPlaces = signal<number | null>(this.settings().decimalPlaces);
  protected readonly numbers = [
    { value: this.pluDigits, label: 'scalePluDigitsLabel', least: 1 },
    { value: this.valueDigits, label: 'scaleValueDigitsLabel', least: 1 },
    { value: this.decimalPlaces, label: 'scaleDecimalPlacesLabel', least: 0 },
  ] as const;

  protected change(change: Partial<ScaleSettings>): void {
    this.settings.update(settings => ({ ...settings, ...change }));
  }

  protected problem(value: number | null, least: number): string {
    return value !== null && Number.isInteger(value) && value >= least
      ? ''
      : this.t('scaleNumberProblem', { least });
  }

  protected save(): void {
    const prefixes = latinDigits(this.prefixes())
      .split(/[,،]/)
      .map(prefix => prefix.trim())
      .filter(Boolean);
    const isSaved = this.service.save({
      ...this.settings(),
      prefixes,
      pluDigits: this.pluDigits()!,
      valueDigits: this.valueDigits()!,
      decimalPlaces: this.decimalPlaces()!,
    });
    if (isSaved) this.work.succeed(this.t('scaleSettingsSaved'));
    else this.work.fail(this.t('storeFull'));
  }
}
