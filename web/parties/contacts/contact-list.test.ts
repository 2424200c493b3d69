import { expect, test } from 'vitest';
import { type Client } from '../../../domain/records/party.ts';
import { type ContactFilter, filterContacts, noFilter, sortedBy } from './contact-list.ts';

const client = (id: number, name: string, balance: number, more: Partial<Client> = {}) =>
  ({ id, name, balance, phoneNumber: null, address: null, createdAt: '2026-01-01', ...more }) as Client;

const all = [
  client(1, 'Samir', 50, { phoneNumber: '0944123456' }),
  client(2, 'أحمد', -20, { address: 'Aleppo' }),
  client(3, 'Dana', 50, { createdAt: '2026-02-01' }),
];

test.each<[Partial<ContactFilter>, number[]]>([
  [{}, [3, 1, 2]],
  [{ search: ' ALEP ' }, [2]],
  [{ search: '4123' }, [1]],
  [{ search: 'أحم' }, [2]],
  [{ search: 'nobody' }, []],
  [sortedBy('balance'), [1, 3, 2]],
  [{ sortBy: 'createdAt' }, [1, 2, 3]],
  [{ sortBy: 'createdAt', descending: true }, [3, 1, 2]],
])('%j finds %j', (filter, ids) => {
  expect(filterContacts(all, { ...noFilter, ...filter }).map(({ id }) => id)).toEqual(ids);
});
