import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { openTestShop } from '../testing.ts';

test('the maker’s news come from a folder, pictures too, and count as seen until they change', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'sarvo-news-'));
  vi.stubEnv('SARVO_ANNOUNCEMENTS_DIR', folder);
  onTestFinished(() => {
    vi.unstubAllEnvs();
    rmSync(folder, { recursive: true });
  });
  const { admin, as, problems } = await openTestShop();
  const stranger = as('');
  const publish = (...news: object[]) =>
    writeFileSync(join(folder, 'announcements.json'), JSON.stringify(news));
  const hasNew = async () => (await stranger('GET', '/announcements')).body.hasNew;

  expect((await stranger('GET', '/announcements')).body).toEqual({ announcements: [], hasNew: false });
  writeFileSync(join(folder, 'a.png'), 'picture');
  const plain = { id: 'two', titleEn: 'Two' };
  publish({ id: 'a b', titleAr: 'خبر', image: 'a.png', updatedAt: '1' }, plain, { titleEn: 'no id' });
  expect((await stranger('GET', '/announcements')).body).toEqual({
    announcements: [
      { id: 'a b', titleAr: 'خبر', imageUrl: '/announcements/a%20b/image', updatedAt: '1' },
      plain,
    ],
    hasNew: true,
  });
  const picture = await stranger('GET', '/announcements/a%20b/image?v=1');
  expect([picture.headers['content-type'], picture.body]).toEqual(['image/png', 'picture']);
  expect((await stranger('GET', '/announcements/two/image')).status).toBe(404);
  expect((await stranger('GET', '/announcements/..%2Fa.png/image')).status).toBe(404);

  await admin('POST', '/announcements/seen', {});
  expect(await hasNew()).toBe(false);
  publish({ ...plain, updatedAt: '2' });
  expect(await hasNew()).toBe(true);
  expect(problems).toEqual([]);
});
