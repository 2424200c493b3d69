import { Component, inject, signal } from '@angular/core';
import { hostBridge } from '../../core/environment/host-bridge.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { Icon } from '../../core/ui/icon.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import {
  type ScaleConnectionSettings,
  ScaleConnectionSettingsService,
} from '../../devices/shared/scale-connection-settings-service.ts';
import { CardWork } from '../screen/card-work.ts';
import { SettingsCard } from '../screen/settings-card.ts';
import { DeviceSelect } from './device-select.ts';
import { hardwareTexts } from './texts.ts';

/** A scale on a serial port of this computer. */
@Component({
  selector: 'app-direct-scale-card',
  imports: [CheckedForm, DeviceSelect, FieldProblem, Icon, NumberField, SettingsCard],
  template: `
    <app-settings-card
      icon="scale"
      [heading]="t('directScaleSettingsSection')"
      [text]="t('directScaleSettingsDesc')"
      [work]="work"
    >
      <form class="fields" appCheckedForm (submitted)="save()">
        <label class="check wide">
          <input
            #enabled
            type="checkbox"
            [checked]="settings().enabled"
            (change)="change({ enabled: enabled.checked })"
          />
          {{ t('directScaleEnabledLabel') }}
        </label>
        <app-device-select
          [label]="t('directScaleComPortLabel')"
          [none]="t('directScaleComPortNoneOption')"
          [list]="listPorts"
          [device]="settings().comPort"
          (deviceChange)="change({ comPort: $event })"
        />
        <label class="field" [problem]="(baudRate() ?? 0) >= 1 ? '' : t('scaleNumberProblem', { least: 1 })">
          <span>{{ t('directScaleBaudRateLabel') }}</span>
          <input [appNumber]="baudRate()" (typed)="baudRate.set($event)" />
        </label>
        <div class="buttons wide">
          <button class="button primary"><svg icon="save"></svg>{{ t('saveSettings') }}</button>
        </div>
      </form>
    </app-settings-card>
  `,
})
export class DirectScaleCard {
  private readonly service = inject(ScaleConnectionSettingsService);

  protected readonly t = injectTexts(hardwareTexts);
  protected readonly work = new CardWork(() => [this.settings(), this.baudRate()]);
  protected readonly settings = signal(this.service.get());
  protected readonly baudRate = signal<number | null>(this.settings().baudRate);
  protected readonly listPorts = () => hostBridge()?.scaleListPorts?.();

  protected change(change: Partial<ScaleConnectionSettings>): void {
    this.settings.update(settings => ({ ...settings, ...change }));
  }

  protected save(): void {
    const isSaved = this.service.save({ ...this.settings(), baudRate: this.baudRate()! });
    if (isSaved) this.work.succeed(this.t('scaleSettingsSaved'));
    else this.work.fail(this.t('storeFull'));
  }
}
