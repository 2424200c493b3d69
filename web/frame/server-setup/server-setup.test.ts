import { describe, expect, it } from 'vitest';
import { SUFFIX } from '../../../domain/hosted-store.ts';
import { type ProbeOutcome, type ScanCandidate, pickLocalIp, runScan, scanPlan } from './lan-scan.ts';
import { defaultPhoneName, fieldsOf } from './saved-server.ts';

describe('the search for the server', () => {
  it.each([
    [
      [
        { ip: '10.0.0.7', iface: 'rmnet0' },
        { ip: '192.168.1.33', iface: 'WLAN0' },
      ],
      '192.168.1.33',
    ],
    [[{ ip: '100.64.1.2' }, { ip: '172.32.0.1', iface: 'wlan0' }, null, { ip: 7 }], null],
    [[{ ip: '172.31.0.1' }], '172.31.0.1'],
    ['nothing usable', null],
  ])('starts from the address in the shop %#', (addresses, expected) => {
    expect(pickLocalIp(addresses)).toBe(expected);
  });

  it('asks each neighbour once, the saved server first', () => {
    const plan = scanPlan('192.168.1.33', { host: ' 192.168.1.20 ', port: 8080 });
    expect(plan).toHaveLength(5 * 253);
    expect(plan.slice(0, 2)).toEqual([
      { host: '192.168.1.20', port: 8080 },
      { host: '192.168.1.1', port: 8080 },
    ]);
    expect(plan.some(({ host }) => host === '192.168.1.33')).toBe(false);
    expect(scanPlan(null, { host: 'till', port: 0 })).toEqual([]);
  });

  const plan = scanPlan('192.168.1.33');
  const answering =
    (answers: Record<string, ProbeOutcome>) =>
    async ({ host, port }: ScanCandidate) => {
      const answer = answers[`${host}:${port}`];
      if (!answer) throw new Error('no answer');
      return answer;
    };

  it('prefers a server that knows phones, but goes no further than the first answers', async () => {
    const answers = { '192.168.1.2:8080': 'serverTooOld', '192.168.1.9:8080': 'ready' } as const;
    expect(await runScan(plan, answering(answers))).toMatchObject({ host: '192.168.1.9', outcome: 'ready' });
    const later = { '192.168.1.2:8080': 'serverTooOld', '192.168.1.99:8080': 'ready' } as const;
    expect(await runScan(plan, answering(later))).toMatchObject({ host: '192.168.1.2' });
  });

  it('can be stopped', async () => {
    let done = 0;
    const stopped = await runScan(plan, answering({ '192.168.1.200:8080': 'ready' }), {
      onProgress: now => (done = now),
      isCancelled: () => done >= 64,
    });
    expect([stopped, done]).toEqual([null, 64]);
  });
});

it.each([
  [
    { host: `Shop-7k3p-api${SUFFIX}`, port: 443, scheme: 'https' },
    { mode: 'online', link: 'Shop-7k3p' },
  ],
  [
    { host: 'till.shop.sy', port: 8081, scheme: 'https' },
    { mode: 'online', link: 'https://till.shop.sy:8081' },
  ],
  [
    { host: '192.168.1.20', port: 8080, scheme: 'http' },
    { mode: 'local', host: '192.168.1.20', port: '8080' },
  ],
] as const)('a saved server is shown as it was typed: %o', (config, fields) => {
  expect(fieldsOf({ ...config, terminalName: '' })).toMatchObject(fields);
});

it.each([
  ['Mozilla/5.0 (Linux; Android 13; SM-A536B Build/TP1A.220624; wv) Chrome/120', 'SM-A536B'],
  ['Mozilla/5.0 (Linux; Android 10; K) AppleWebKit/537.36', 'Phone'],
  ['Mozilla/5.0 (X11; Linux x86_64)', 'Phone'],
])('a phone is named after its model: %s', (userAgent, name) => {
  expect(defaultPhoneName(userAgent)).toBe(name);
});
