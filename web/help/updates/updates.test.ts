import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createServices, fakeLocalStore } from '../../core/testing.ts';
import { type UpdateStatus } from '../../../domain/records/host.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { feedStatus, parseFeed } from './android-update-feed.ts';
import { type UpdateBadge, reduceUpdateBadge } from './update-badge.ts';
import { UpdateService } from './update-service.ts';

const ORIGIN = 'https://example.org/apps/';

beforeEach(() => {
  fakeLocalStore();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const available = { kind: 'available', version: '2', releaseNotes: 'n' } as const;
const downloading = { ...available, kind: 'downloading', percent: 5 } as const;
const ready = { ...available, kind: 'readyToInstall' } as const;
const failure: UpdateStatus = { state: 'error', message: '', reason: 'failed', manual: true };

it.each<[UpdateBadge, UpdateStatus, UpdateBadge]>([
  [downloading, { state: 'available', version: '2' }, downloading],
  [ready, { state: 'available', version: '3' }, { kind: 'available', version: '3' }],
  [available, { state: 'downloading', percent: 5 }, downloading],
  [downloading, { state: 'downloaded', version: '2' }, ready],
  [available, { state: 'up-to-date' }, available],
  [downloading, failure, { kind: 'hidden' }],
  [ready, failure, ready],
])('badge %o becomes, with %o, %o', (badge, notice, next) => {
  expect(reduceUpdateBadge(badge, notice)).toEqual(next);
});

it.each([
  [200, { version: '4.0.10', url: `${ORIGIN}a.APK` }, '4.0.9', 'available'],
  [200, { version: '4.1', url: `${ORIGIN}a.apk` }, '4.1.0', 'up-to-date'],
  [200, { version: 'v5', url: `${ORIGIN}a.apk` }, '4', 'bad feed'],
  [200, { version: '5', url: `${ORIGIN}old/a.apk` }, '4', 'bad feed'],
  [200, { version: '5', url: `${ORIGIN}..\\a.apk` }, '4', 'bad feed'],
  [200, { version: '5', url: 'https://example.com/apps/a.apk' }, '4', 'bad feed'],
  [200, { version: '5', url: `${ORIGIN}a.apk` }, '', 'unknown own version'],
  [404, null, '4', 'HTTP 404'],
  [0, null, '4', 'offline'],
])('answer %i %o to version %s is: %s', (status, body, appVersion, result) => {
  const notice = feedStatus(status, parseFeed(body, ORIGIN), appVersion);
  expect(notice.state === 'error' ? notice.message : notice.state).toBe(result);
});

it('the phone looks by itself, keeps what it found, and hands the package to its browser', async () => {
  const openDownload = vi.fn(async () => {});
  vi.stubGlobal('sarvo', { platform: 'android', mode: 'pos' });
  vi.stubGlobal('Capacitor', { Plugins: { AppUpdate: { openDownload } } });
  const asked: string[] = [];
  let feed: object | null = { version: '0.2', url: `${ORIGIN}sarvo.apk` };
  vi.stubGlobal('fetch', async (address: string) => {
    if (address.startsWith('assets/release-notes')) return Response.json({ version: '0.1.0' });
    if (address.startsWith('assets/')) return Response.json({ downloadOrigin: ORIGIN });
    asked.push(address.replace(/\d+$/, ''));
    if (!feed) throw new TypeError('Failed to fetch');
    return Response.json(feed);
  });
  const services = createServices();
  await services.get(ClientConfigService).load();
  const updates = services.get(UpdateService);

  updates.checkNow();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(updates.manualCheck().kind).toBe('idle');
  expect(updates.badge()).toMatchObject({ kind: 'available', version: '0.2' });
  expect(asked).toEqual(Array(2).fill(`${ORIGIN}latest-android.json?t=`));

  feed = null;
  updates.checkNow();
  await vi.advanceTimersByTimeAsync(0);
  expect(updates.manualCheck()).toEqual({ kind: 'failed', reason: 'offline' });
  expect(updates.badge().kind).toBe('available');
  expect(await updates.openLatestAndroidDownload()).toBe(true);
  expect(openDownload).toHaveBeenCalledWith({ url: `${ORIGIN}sarvo.apk` });
  expect(updates.isOpenedInBrowser()).toBe(true);
});

it('a host that doesn’t answer counts as no connection after a while, which is then forgotten', async () => {
  vi.stubGlobal('sarvo', { checkForUpdate: () => new Promise(() => {}) });
  const updates = createServices().get(UpdateService);
  updates.checkNow();
  vi.advanceTimersByTime(14_999);
  expect(updates.manualCheck().kind).toBe('checking');
  vi.advanceTimersByTime(1);
  expect(updates.manualCheck()).toEqual({ kind: 'failed', reason: 'offline' });
  vi.advanceTimersByTime(6000);
  expect(updates.manualCheck().kind).toBe('idle');
});
