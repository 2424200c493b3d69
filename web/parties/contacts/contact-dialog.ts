import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { switchMap } from 'rxjs';
import { isPhoneNumber } from '../../../domain/phones.ts';
import { type PartyKind } from '../../../domain/records/party.ts';
import { type PriceList } from '../../../domain/records/price-list.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { CurrencyLabelPipe } from '../../core/currency/currency-label.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { Sending } from '../../core/http/sending.ts';
import { typedOver } from '../../core/http/typed-over.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { ContactApis, type ContactRequest } from './contact-api.ts';
import { type Contact } from './contact-list.ts';
import { contactTexts } from './texts.ts';
import { wordings } from './wordings.ts';

/** A record by the names that a request has for its fields. */
const fieldsOf = (contact: Contact): object => ({
  ...contact,
  ...('preferredPriceListId' in contact && { priceListId: contact.preferredPriceListId }),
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
    this.sending.send(
      contact ? this.update(contact) : api.create(this.request(), this.attempt),
      () => this.saved.emit(),
      error => this.explain(error),
    );
  }

  private update(contact: Contact) {
    const api = this.apis.of(this.kind());
    const request = this.request();
    return api
      .get(contact.id)
      .pipe(switchMap(now => api.update(contact.id, typedOver(request, fieldsOf(contact), fieldsOf(now)))));
  }

  private request(): ContactRequest {
    return {
      name: this.name(),
      phoneNumber: this.phone(),
      address: this.address(),
      preferredCurrency: this.preferredCurrency(),
      ...(this.kind() === 'CLIENT' ? { priceListId: this.priceListId() } : { notes: this.notes() }),
      openingBalance: this.openingBalance(),
      openingBalanceCurrency: this.openingCurrency(),
      openingBalanceRate: this.currencyService.rateFor(this.openingCurrency()),
    };
  }

  private explain(error: unknown): string {
    const message = errorText(error, '');
    if (message.includes('phone number already exists')) return this.t(this.wording().phoneTaken);
    if (message.includes('name already exists')) return this.t(this.wording().nameTaken);
    return message || this.t(this.wording().notSaved);
  }
}
