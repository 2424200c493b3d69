import { type PartyKind } from '../../../domain/records/party.ts';
import { type FeatureKey } from '../../core/config/features.ts';
import { type HelpAnchor } from '../../core/help-anchors.ts';
import { type TextKey } from '../../core/i18n/core-texts.ts';
import { type contactTexts } from './texts.ts';

type Key = TextKey<typeof contactTexts>;

/** How the screens speak of either kind of party, and the switch of the build that gives it an account. */
interface Wording {
  ledger: FeatureKey;
  title: 'clients' | 'suppliers';
  /** Where the program's help points at. */
  addMark: HelpAnchor;
  subtitle: Key;
  add: Key;
  edit: Key;
  delete: Key;
  name: Key;
  search: Key;
  none: Key;
  total: Key;
  increase: Key;
  increased: Key;
  openingHint: Key;
  importing: Key;
  confirmDelete: Key;
  notLoaded: Key;
  notSaved: Key;
  notDeleted: Key;
}

export const wordings: Record<PartyKind, Wording> = {
  CLIENT: {
    ledger: 'clientLedger',
    title: 'clients',
    subtitle: 'manageClients',
    add: 'addClient',
    addMark: 'add-client',
    edit: 'editClient',
    delete: 'deleteClient',
    name: 'clientName',
    search: 'searchClients',
    none: 'noClientsFound',
    total: 'accountsReceivable',
    increase: 'increaseDebit',
    increased: 'increaseDebitSaved',
    openingHint: 'openingBalanceHint',
    importing: 'importOverlayClientsTitle',
    confirmDelete: 'confirmDeleteClient',
    notLoaded: 'errorLoadingClients',
    notSaved: 'errorSavingClient',
    notDeleted: 'errorDeletingClient',
  },
  SUPPLIER: {
    ledger: 'supplierLedger',
    title: 'suppliers',
    subtitle: 'manageSuppliers',
    add: 'addSupplier',
    addMark: 'add-supplier',
    edit: 'editSupplier',
    delete: 'deleteSupplier',
    name: 'supplierName',
    search: 'searchSuppliers',
    none: 'noSuppliersFound',
    total: 'accountsPayable',
    increase: 'increaseWhatWeOwe',
    increased: 'increaseWhatWeOweSaved',
    openingHint: 'supplierOpeningBalanceHint',
    importing: 'importOverlaySuppliersTitle',
    confirmDelete: 'confirmDeleteSupplier',
    notLoaded: 'errorLoadingSuppliers',
    notSaved: 'errorSavingSupplier',
    notDeleted: 'errorDeletingSupplier',
  },
};
