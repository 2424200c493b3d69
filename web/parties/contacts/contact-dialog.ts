import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { isPhoneNumber } from '../../../domain/phones.ts';
import { type PartyKind } from '../../../domain/records/party.ts';
import { type PriceList } from '../../../domain/records/price-list.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { CurrencyLabelPipe } from '../../core/currency/currency-label.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { Edit } from '../../core/http/edit.ts';
import { Sending } from '../../core/http/sending.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { ContactApis, type ContactRequest } from './contact-api.ts';
import { type Contact } from './contact-list.ts';
import { contactTexts } from './texts.ts';
import { wordings } from './wordings.ts';

/** What the form sends of a record that it leaves as it is. */
const requestOf = (contact: Contact): ContactRequest => ({
  name: contact.name,
  phoneNumber: contact.phoneNumber,
  address: contact.address,
  preferredCurrency: contact.preferredCurrency,
  ...('notes' in contact ? { notes: contact.notes } : { priceListId: contact.preferredPriceListId }),
});

/** Adds a client or supplier, or changes the one given. */
@Component({
  selector: 'app-contact-dialog',
  imports: [CheckedForm, CurrencyLabelPipe, Dialog, FieldProblem, NumberField],
  templateUrl: './contact-dialog.html',
})
export class ContactDialog {
  readonly kind = input.required<PartyKind>();
  readonly contact = input.required<Contact | null>();
  /** Those that a client may have; without any the form doesn't ask. */
  readonly priceLists = input<readonly PriceList[]>([]);
  readonly saved = output();
  readonly closed = output();

  private readonly attempt = new Attempt('contact');
  private readonly edit = computed(
    () =>
      new Edit(this.contact(), requestOf, [
        { fields: ['name'], label: this.t(this.wording().name) },
        { fields: ['phoneNumber'], label: this.t('phoneNumber') },
        { fields: ['address'], label: this.t('address') },
        { fields: ['preferredCurrency'], label: this.t('preferredCurrency') },
        {
          fields: ['priceListId'],
          label: this.t('preferredPriceList'),
          text: ({ priceListId }) => this.listName(priceListId),
        },
        { fields: ['notes'], label: this.t('notes') },
      ]),
  );
  private readonly apis = inject(ContactApis);
  private readonly config = inject(ClientConfigService);
  private readonly currencyService = inject(CurrencyService);

  protected readonly t = injectTexts(contactTexts);
  protected readonly language = inject(TranslationService).language;
  protected readonly sending = new Sending();
  protected readonly wording = computed(() => wordings[this.kind()]);
  protected readonly currencies = computed(() =>
    this.currencyService.isMultiCurrencyAllowed()
      ? this.currencyService.getShopCurrencies()
      : [this.currencyService.getBaseCurrency()],
  );
  protected readonly offersOpening = computed(
    () => !this.contact() && this.config.isFeatureEnabled(this.wording().ledger),
  );

  protected readonly name = linkedSignal(() => this.contact()?.name ?? '');
  protected readonly phone = linkedSignal(() => this.contact()?.phoneNumber ?? '');
  protected readonly address = linkedSignal(() => this.contact()?.address ?? '');
  protected readonly notes = linkedSignal(() => {
    const contact = this.contact();
    return (contact && 'notes' in contact && contact.notes) || '';
  });
  protected readonly preferredCurrency = linkedSignal(() => this.contact()?.preferredCurrency ?? null);
  protected readonly priceListId = linkedSignal(() => {
    const contact = this.contact();
    return contact && 'preferredPriceListId' in contact ? contact.preferredPriceListId : null;
  });
  protected readonly openingBalance = signal<number | null>(null);
  protected readonly openingCurrency = signal(this.currencyService.getBaseCurrency());

  protected readonly isPhoneValid = computed(() => {
    const phone = this.phone().trim();
    return !phone || isPhoneNumber(phone);
  });

  protected save(): void {
    const api = this.apis.of(this.kind());
    const contact = this.contact();
    const typed = this.typed();
    this.sending.send(
      contact
        ? api.update(contact.id, this.edit(), typed)
        : api.create({ ...typed, ...this.opening() }, this.attempt),
      () => this.saved.emit(),
      error => errorText(error, this.t(this.wording().notSaved)),
    );
  }

  private typed(): ContactRequest {
    return {
      name: this.name(),
      phoneNumber: this.phone(),
      address: this.address(),
      preferredCurrency: this.preferredCurrency(),
      ...(this.kind() === 'CLIENT' ? { priceListId: this.priceListId() } : { notes: this.notes() }),
    };
  }

  private opening(): Partial<ContactRequest> {
    return {
      openingBalance: this.openingBalance(),
      openingBalanceCurrency: this.openingCurrency(),
      openingBalanceRate: this.currencyService.rateFor(this.openingCurrency()),
    };
  }

  protected listName(id: number | null | undefined): string {
    const list = this.priceLists().find(each => each.id === id);
    if (!list) return this.t('standardPricing');
    return this.language() === 'ar' ? list.nameAr : list.nameEn;
  }
}
