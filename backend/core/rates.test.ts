import { beforeAll, expect, it } from 'vitest';
import { openTestShop } from '../testing.ts';
import { today } from './clock.ts';

let shop: Awaited<ReturnType<typeof openTestShop>>;
let olives: number;

beforeAll(async () => {
  shop = await openTestShop();
  const currencies = { baseCurrency: 'USD', secondCurrency: 'JOD', appName: 'A' };
  await shop.admin('POST', '/installation-setup/complete', currencies);
  await shop.admin('PUT', '/exchange-rate-settings', { rate: 1.5 });
  await shop.admin('POST', '/currencies', { code: 'EUR', rate: 1.25 });
  const product = { name: 'Olives', categoryId: 1, costPrice: 100, pricingCurrency: 'EUR' };
  olives = (await shop.admin('POST', '/products', product)).body.id;
});

const stockValue = async (): Promise<number> => (await shop.admin('GET', '/dashboard/inventory-value')).body;

/** What a sale, a payment, found goods and an asset of €100 are worth in dollars. */
const worthOf: Record<string, (rate: object) => Promise<number>> = {
  sale: async rate => {
    const item = { productId: 1, quantity: 1, unitPrice: 300, customName: 'Rug' };
    const sale = { items: [item], discountType: 'NONE', currencyMode: 'EUR', paidAmount: 0, ...rate };
    const clientId = await newClient();
    const { body } = await shop.admin('POST', '/sales', { ...sale, clientId });
    return (body.baseAmount / body.totalAmount) * 100;
  },
  payment: async rate => {
    const payment = { type: 'IN', clientId: await newClient(), totalAmount: 100, currencyMode: 'EUR' };
    return (await shop.admin('POST', '/payments', { ...payment, ...rate })).body.baseAmount;
  },
  found: async rate => {
    const before = await stockValue();
    const found = { productId: olives, quantityChange: 1, reason: 'FOUND' };
    await shop.admin('POST', '/stock-adjustments', { ...found, ...rate });
    return (await stockValue()) - before;
  },
  asset: async rate => {
    const asset = { name: 'Van', purchaseDate: today(), usefulLifeMonths: 12, openingBalance: true };
    const request = { ...asset, amount: 100, currencyMode: 'EUR', ...rate };
    return (await shop.admin('POST', '/fixed-assets', request)).body.basePurchaseCost;
  },
};

let clients = 0;
const newClient = async (): Promise<number> =>
  (await shop.admin('POST', '/clients', { name: `Client ${clients++}` })).body.id;

it.each([
  ['the euro’s own of another day', { currencyRate: 1.2, rateOf: 'EUR' }, [120, 120, 125, 120]],
  ['the euro’s, which equals the dinar’s', { currencyRate: 1.5, rateOf: 'EUR' }, [150, 150, 125, 150]],
  ['yesterday’s of the dinar', { currencyRate: 1.6, rateOf: 'JOD' }, [125, 125, 125, 125]],
  ['one that doesn’t say whose it is', { currencyRate: 1.2 }, [120, 120, 125, 125]],
  ['none', { currencyRate: 1, rateOf: 'EUR' }, [125, 125, 125, 125]],
])('values €100 at the right rate when what comes with them is %s', async (_name, rate, worths) => {
  const found: number[] = [];
  for (const kind of ['sale', 'payment', 'found', 'asset']) found.push(await worthOf[kind]!(rate));
  found.forEach((worth, index) => expect(worth).toBeCloseTo(worths[index]!, 4));
});
