import { Component, inject, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type StoreInfo } from '../../../domain/records/installation.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Edit } from '../../core/http/edit.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { InstallationSetupService, storeInfoOf } from '../../core/shop/installation-setup-service.ts';
import { InvoiceSettingsService } from '../../core/shop/invoice-settings-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { Icon } from '../../core/ui/icon.ts';
import { CardWork } from '../screen/card-work.ts';
import { SettingsCard } from '../screen/settings-card.ts';
import { generalTexts } from './texts.ts';

/** The name and contact lines that documents print. */
@Component({
  selector: 'app-store-info-card',
  imports: [CheckedForm, FieldProblem, Icon, SettingsCard],
  templateUrl: './store-info-card.html',
})
export class StoreInfoCard {
  private readonly setups = inject(InstallationSetupService);
  private readonly config = inject(ClientConfigService);
  private readonly invoices = inject(InvoiceSettingsService);

  protected readonly t = injectTexts(generalTexts);
  protected readonly work = new CardWork(() => this.info());
  protected readonly info = signal<StoreInfo>({
    appName: '',
    phone: '',
    phone2: '',
    address: '',
    taxNumber: '',
  });

  private edit?: Edit<StoreInfo, StoreInfo>;

  constructor() {
    void this.work.load(
      async () => this.show(storeInfoOf(await firstValueFrom(this.setups.get()))),
      () => this.t('storeInfoLoadFailed'),
    );
  }

  private show(info: StoreInfo): void {
    this.info.set(info);
    this.edit = new Edit(info, same => same, [
      { fields: ['appName'], label: this.t('storeInfoNameLabel') },
      { fields: ['phone'], label: this.t('storeInfoPhoneLabel') },
      { fields: ['phone2'], label: this.t('invoicePhone2') },
      { fields: ['address'], label: this.t('storeInfoAddressLabel') },
      { fields: ['taxNumber'], label: this.t('invoiceTaxNumber') },
    ]);
  }

  protected change(change: Partial<StoreInfo>): void {
    this.info.update(info => ({ ...info, ...change }));
  }

  protected save(): Promise<void> {
    return this.work.save(
      async () => {
        const saved = await firstValueFrom(this.setups.updateStoreInfo(this.edit!, this.info()));
        const { appName, phone, ...rest } = saved;
        this.show(saved);
        this.invoices.save({ phone1: phone, ...rest });
        this.invoices.markMigratedToBackend();
        this.config.setAppName(appName);
        return this.t('storeInfoSaved');
      },
      error => errorText(error, this.t('storeInfoSaveFailed')),
    );
  }
}
