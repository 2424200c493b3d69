import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { isPhoneNumber } from '../../../domain/phones.ts';
import { type Client, type ClientRequest } from '../../../domain/records/party.ts';
import { ClientService } from '../../api/client-service.ts';
import { CurrencyLabelPipe } from '../../core/currency/currency-label.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { Edit } from '../../core/http/edit.ts';
import { Sending } from '../../core/http/sending.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { type CartClient } from '../cart/cart.ts';
import { sellingTexts } from './texts.ts';

/** What the dialog sends of a client whom it leaves as he is. */
const requestOf = ({ name, phoneNumber, address, preferredCurrency }: CartClient): ClientRequest => ({
  name,
  phoneNumber,
  address,
  preferredCurrency,
});

/** Adds a client to the shop, or changes the one given. */
@Component({
  selector: 'app-client-dialog',
  imports: [CheckedForm, CurrencyLabelPipe, Dialog, FieldProblem],
  templateUrl: './client-dialog.html',
})
export class ClientDialog {
  readonly client = input.required<CartClient | null>();
  /** Whether the client may prefer a currency. */
  readonly asksCurrency = input(true);
  readonly saved = output<Client>();
  readonly closed = output();

  private readonly attempt = new Attempt('client');
  private readonly edit = computed(
    () =>
      new Edit(this.client(), requestOf, [
        { fields: ['name'], label: this.t('clientName') },
        { fields: ['phoneNumber'], label: this.t('phoneNumber') },
        { fields: ['address'], label: this.t('address') },
        { fields: ['preferredCurrency'], label: this.t('preferredCurrency') },
      ]),
  );
  private readonly clients = inject(ClientService);
  private readonly currency = inject(CurrencyService);

  protected readonly t = injectTexts(sellingTexts);
  protected readonly name = linkedSignal(() => this.client()?.name ?? '');
  protected readonly phone = linkedSignal(() => this.client()?.phoneNumber ?? '');
  protected readonly address = linkedSignal(() => this.client()?.address ?? '');
  protected readonly preferredCurrency = linkedSignal(() => {
    const client = this.client();
    return client ? (client.preferredCurrency ?? '') : this.currency.getModeValue();
  });
  protected readonly currencies = computed(() =>
    this.asksCurrency() && this.currency.isMultiCurrencyAllowed() ? this.currency.getShopCurrencies() : [],
  );

  protected readonly sending = new Sending();
  protected readonly isPhoneValid = computed(() => !this.phone().trim() || isPhoneNumber(this.phone()));

  protected save(): void {
    const client = this.client();
    const typed = {
      name: this.name().trim(),
      phoneNumber: this.phone().trim(),
      address: this.address().trim(),
      preferredCurrency: this.asksCurrency() ? this.preferredCurrency() || null : client?.preferredCurrency,
    };
    this.sending.send(
      client
        ? this.clients.updateClient(client.id, this.edit(), typed)
        : this.clients.createClient(typed, this.attempt),
      saved => {
        this.saved.emit(saved);
        this.closed.emit();
      },
      error => errorText(error, this.t('errorSavingClient')),
    );
  }
}
