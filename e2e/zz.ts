import { startHosted } from './harness.ts';
import { addProduct, openShop, signIn, configure } from './shop.ts';
const sys = await startHosted(); const shop = await openShop(sys.baseUrl);
await addProduct(shop, { name: 'رز بسمتي 1 كغ النخب الأول الممتاز', barcode: '123', price: 1250000, cost: 900000, stock: 60 });
await addProduct(shop, { name: 'زيت زيتون', barcode: '124', price: 350000, cost: 90000, stock: 60 });
await shop.call('POST', '/clients', { name: 'عبد الرحمن عبد الكريم الخطيب أبو محمد الحلبي الكبير المحترم' });
await shop.call('POST', '/shifts/open', { startingCash: 0, currencyMode: 'SYP', currencyRate: 1 });
const page = sys.page;
for (const [w,h] of [[950,700],[1024,768],[1280,800]]) {
  await page.setViewport({ width: w!, height: h! });
  await signIn(page, shop, 'dashboard', 'ar');
  await new Promise(d => setTimeout(d, 1500));
  for (const c of ['123','124']) { for (const k of c) await page.keyboard.press(k as 'a'); await page.keyboard.press('Enter'); await new Promise(d => setTimeout(d, 400)); }
  await new Promise(d => setTimeout(d, 500));
  await page.screenshot({ path: `/work/tools/shots/till-${w}.png` });
}
await sys.stop();
