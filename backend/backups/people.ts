import { all, run, value } from '../core/db.ts';
import { type Actor, can } from '../core/http.ts';
import { readSettings, saveSettings } from '../core/settings.ts';

interface Account {
  username: string;
  password: string;
  role: string;
  appearance: string | null;
  rights: string[];
}

/** Who may do what on this computer, whatever data it gets. */
export interface People {
  accounts: readonly Account[];
  /** Those of the shop that was here before it was emptied: they count again when its data come back. */
  former: readonly Account[];
  /** An administrator replaces the data, or somebody at the main computer. */
  mayAdmitOthers: boolean;
  /** Nobody has worked on it for longer than a day. */
  isNewComputer: boolean;
}

const FORMER = 'formerAccounts';

export const presentPeople = (actor?: Actor, isNewComputer = !wasUsed()): People => ({
  accounts: all<Omit<Account, 'rights'> & { rights: string }>(
    `SELECT username, password, role, appearance,
            (SELECT json_group_array(right) FROM user_rights WHERE user_id = users.id) AS rights
     FROM users`,
  ).map(user => ({ ...user, rights: JSON.parse(user.rights) as string[] })),
  former: readSettings(FORMER, { accounts: [] as Account[] }).accounts,
  mayAdmitOthers: !actor || can(actor, 'ADMIN'),
  isNewComputer,
});

const wasUsed = (): boolean => value<number>('SELECT count(DISTINCT business_date) FROM postings')! > 1;

/**
 * Other data never change what people may do. Names that only these data know stay in their history and can't sign in:
 * otherwise an old backup would let in whoever has left, and a changed one anybody. Only a new computer gets the people
 * together with their shop.
 */
export function keepPeople(people: People, isShopKnown: boolean): void {
  const { accounts, former, mayAdmitOthers, isNewComputer } = people;
  const known = isShopKnown ? [...former, ...accounts] : accounts;
  const bringsOthers = mayAdmitOthers && isNewComputer && !isShopKnown;
  // Without an administrator nobody could let anybody in.
  if (!bringsOthers && known.some(({ role }) => role === 'ADMIN')) {
    run('DELETE FROM user_rights');
    run(`UPDATE users SET role = 'USER', password = ''`);
  }
  run('DELETE FROM settings WHERE key = :key', { key: FORMER });
  for (const account of known) if (account.password) keepAccount(account);
}

function keepAccount({ rights, ...account }: Account): void {
  run(
    `INSERT INTO users (username, password, role, appearance) VALUES (:username, :password, :role, :appearance)
     ON CONFLICT (username) DO UPDATE
     SET password = excluded.password, role = excluded.role, appearance = excluded.appearance`,
    account,
  );
  const id = value<number>('SELECT id FROM users WHERE username = :name', { name: account.username })!;
  run('DELETE FROM user_rights WHERE user_id = :id', { id });
  for (const right of rights)
    run('INSERT INTO user_rights (user_id, right) VALUES (:id, :right)', { id, right });
}

/** An emptied shop begins with a new administrator, unless somebody has emptied it who can't name one. */
export function beginWithout(people: People): void {
  const { accounts, former, mayAdmitOthers } = people;
  if (mayAdmitOthers) saveSettings(FORMER, { accounts: [...former, ...accounts] });
  else keepPeople(people, true);
}
