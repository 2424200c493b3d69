import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import { createServices, fakeLocalStore, refuse } from '../testing.ts';
import { ApiService } from './api-service.ts';
import { Edit } from './edit.ts';

interface Rent {
  amount: number;
  currencyMode: string;
  notes: string | null;
  rights: string[];
  caps: Record<string, number>;
  units: { id: number | null; name: string; price: number }[];
}

const opened: Rent = {
  amount: 50,
  currencyMode: 'USD',
  notes: 'May',
  rights: ['SELL', 'RETURN'],
  caps: { USD: 1, SYP: 500 },
  units: [
    { id: 1, name: 'piece', price: 5 },
    { id: 2, name: 'box', price: 50 },
  ],
};
const money = { fields: ['amount', 'currencyMode'], label: 'Amount' } as const;
const openForm = () =>
  new Edit(opened, (record: Rent) => ({ ...record, amount: Math.round(record.amount) }), [money]);

const [piece, box] = opened.units;
const crate = { id: null, name: 'crate', price: 90 };

it.each<[string, typed: Partial<Rent>, others: Partial<Rent>, saved: Partial<Rent>]>([
  ['another field', { notes: 'June' }, { amount: 60 }, { notes: 'June', amount: 60 }],
  ['what was cleared', { notes: '' }, { amount: 60 }, { notes: '', amount: 60 }],
  ['what both typed alike', { amount: 60 }, { amount: 60 }, { amount: 60 }],
  [
    'members',
    { rights: ['SELL', 'EDIT'] },
    { rights: ['SELL', 'RETURN', 'CANCEL'] },
    { rights: ['SELL', 'CANCEL', 'EDIT'] },
  ],
  [
    'named members',
    { caps: { SYP: 700 } },
    { caps: { USD: 1, SYP: 500, EUR: 2 } },
    { caps: { SYP: 700, EUR: 2 } },
  ],
  [
    'rows',
    { units: [{ ...piece!, price: 6 }, crate] },
    { units: [{ ...piece!, name: 'can' }, box!] },
    { units: [{ id: 1, name: 'can', price: 6 }, crate] },
  ],
])('saves %s over what others have changed', (_what, typed, others, saved) => {
  const request = openForm().over({ ...opened, ...typed }, { ...opened, ...others });
  expect(request).toEqual({ ...opened, ...saved });
});

it('an amount that only looks rounded in its field wasn’t typed', () => {
  const exact = { ...opened, amount: 49.6 };
  const form = new Edit(exact, (record: Rent) => ({ ...record, amount: Math.round(record.amount) }));
  expect(form.over(opened, { ...exact, amount: 70 }).amount).toBe(70);
});

beforeEach(() => void fakeLocalStore());

it('says what the same field is by now, and replaces it when it is saved again', async () => {
  let there = { ...opened, amount: 70 };
  const api = createServices(({ method, body }) => (method === 'PUT' ? (there = body as Rent) : there)).get(
    ApiService,
  );
  const form = openForm();
  const save = () => firstValueFrom(api.edit<Rent, Rent>('/expenses/1', form, { ...opened, amount: 60 }));
  await expect(save()).rejects.toMatchObject({ message: expect.stringContaining('70') });
  there = { ...there, amount: 80 };
  await expect(save()).rejects.toMatchObject({ message: expect.stringContaining('80') });
  expect(await save()).toMatchObject({ amount: 60 });
});

it('reads again when something was saved between reading and saving', async () => {
  let tries = 0;
  const api = createServices(({ method, body }) => {
    if (method === 'GET') return { ...opened, notes: `read ${tries}` };
    return tries++ < 2 ? refuse(412, { code: 'CHANGED_SINCE' }) : body;
  }).get(ApiService);
  const saved = await firstValueFrom(
    api.edit<Rent, Rent>('/expenses/1', openForm(), { ...opened, amount: 60 }),
  );
  expect(saved).toEqual({ ...opened, amount: 60, notes: 'read 2' });
});
