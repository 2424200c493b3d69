import { all, run, value } from '../core/db.ts';

export interface Account {
  username: string;
  password: string;
  role: string;
  appearance: string | null;
  rights: string[];
}

export const presentAccounts = (): Account[] =>
  all<Omit<Account, 'rights'> & { rights: string }>(
    `SELECT username, password, role, appearance,
            (SELECT json_group_array(right) FROM user_rights WHERE user_id = users.id) AS rights
     FROM users`,
  ).map(user => ({ ...user, rights: JSON.parse(user.rights) as string[] }));

/**
 * Whoever isn't an administrator replaces the shop's data, never what people may do: otherwise a changed backup would make
 * anybody an administrator. Names that nobody has now stay in the history and can't sign in.
 */
export function keepAccounts(accounts: readonly Account[]): void {
  run('DELETE FROM user_rights');
  run(`UPDATE users SET role = 'USER', password = ''`);
  for (const { rights, ...account } of accounts) {
    run(
      `INSERT INTO users (username, password, role, appearance) VALUES (:username, :password, :role, :appearance)
       ON CONFLICT (username) DO UPDATE
       SET password = excluded.password, role = excluded.role, appearance = excluded.appearance`,
      account,
    );
    const id = value<number>('SELECT id FROM users WHERE username = :name', { name: account.username })!;
    for (const right of rights)
      run('INSERT INTO user_rights (user_id, right) VALUES (:id, :right)', { id, right });
  }
}
