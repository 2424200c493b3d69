import { expect, test, vi } from 'vitest';
import { newFolder } from '../testing.ts';
import { printSilently } from './silent-print.ts';

test('a cashier waits fifteen seconds for a printer that never answers, no longer', async () => {
  const patience = new AbortController();
  const timeout = vi.spyOn(AbortSignal, 'timeout').mockReturnValueOnce(patience.signal);
  const print = vi.fn(() => new Promise<void>(() => {}));
  const answer = printSilently(
    { html: '', widthMm: 72 },
    {
      renderer: { render: async () => ({ pdf: Buffer.of() }), close: async () => {} },
      printers: { list: async () => [], print },
      log: () => {},
      dataDir: newFolder(),
    },
  );
  await vi.waitFor(() => expect(print).toHaveBeenCalledWith(expect.anything(), patience.signal));
  patience.abort();
  expect(await answer).toBe(false);
  expect(timeout).toHaveBeenCalledWith(15_000);
});

test.each([
  ['prints', async () => ({ pdf: Buffer.of() })],
  ['fails', () => Promise.reject(new Error('The browser has ended.'))],
])(
  'nobody waits for the list of printers when a receipt %s',
  async (outcome, render) => {
    const answer = printSilently(
      { html: '', deviceName: 'Receipts', widthMm: 72 },
      {
        renderer: { render, close: async () => {} },
        printers: { list: () => new Promise(() => {}), print: async () => {} },
        log: () => {},
        dataDir: newFolder(),
      },
    );
    expect(await answer).toBe(outcome === 'prints');
  },
  10_000,
);
