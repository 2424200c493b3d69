import type { PermissionKey } from '../../domain/permissions.ts';

type Rights = readonly PermissionKey[];

/** Who works with what clients owe the shop. */
export const DEBT: Rights = ['PAGE_CLIENTS', 'PAGE_TRANSACTIONS', 'PAGE_PAYMENTS', 'PAGE_SUBSCRIPTIONS'];
/** Who works with what the shop owes its suppliers. */
export const OWE: Rights = ['PAGE_SUPPLIERS', 'PAGE_PURCHASES'];

interface ContactRights {
  /** Nobody named: every signed-in user, as a cashier adds clients at the till. */
  write?: Rights;
  manage: Rights;
  total: Rights;
  account: Rights;
}

export const contactRights: Record<'client' | 'supplier', ContactRights> = {
  client: { manage: ['PAGE_CLIENTS'], total: ['PAGE_CLIENTS'], account: DEBT },
  supplier: { write: OWE, manage: ['PAGE_SUPPLIERS'], total: OWE, account: OWE },
};
