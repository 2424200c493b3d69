import { Component, computed, inject, input, output } from '@angular/core';
import { type PartyKind } from '../../../domain/records/party.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { Icon } from '../../core/ui/icon.ts';
import { RowBlock, inBlocks } from '../../core/ui/row-block.ts';
import { Spinner } from '../../core/ui/spinner.ts';
import { type Contact } from './contact-list.ts';
import { contactTexts } from './texts.ts';
import { wordings } from './wordings.ts';

export interface ChosenAction {
  action: 'ledger' | 'increase' | 'statement' | 'edit' | 'delete';
  contact: Contact;
}

/** Clients or suppliers, each with its balance and what can be done with it. */
@Component({
  selector: 'table[appContactTable]',
  imports: [DayPipe, Icon, RowBlock, Spinner],
  templateUrl: './contact-table.html',
  styleUrl: './contact-table.css',
  host: { class: 'table' },
})
export class ContactTable {
  readonly kind = input.required<PartyKind>();
  readonly contacts = input.required<readonly Contact[]>();
  /** Whose statement is on its way to paper. */
  readonly printing = input<number | null>(null);
  readonly chosen = output<ChosenAction>();

  private readonly config = inject(ClientConfigService);
  private readonly language = inject(TranslationService).language;

  protected readonly currencies = inject(CurrencyService);
  protected readonly t = injectTexts(contactTexts);
  protected readonly wording = computed(() => wordings[this.kind()]);
  protected readonly hasLedger = computed(() => this.config.isFeatureEnabled(this.wording().ledger));
  protected readonly hasStatement = computed(() => this.config.isFeatureEnabled('accountStatement'));
  protected readonly blocks = computed(() => inBlocks(this.contacts()));
  protected readonly tones = { '-1': 'prepaid', 0: 'muted', 1: 'owed' } as const;

  protected readonly signOf = ({ balance }: Contact) => this.currencies.baseAmountSign(balance);

  protected readonly notesOf = (contact: Contact) => ('notes' in contact ? contact.notes : null);

  protected priceListOf(contact: Contact): string | null {
    if (!('preferredPriceListId' in contact)) return null;
    return this.language() === 'ar' ? contact.preferredPriceListNameAr : contact.preferredPriceListNameEn;
  }
}
