import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { appendFileSync, existsSync } from 'node:fs';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { ScaleReading } from '../../domain/records/host.ts';
import { newFolder } from '../testing.ts';
import { scaleLineReader } from './scale-lines.ts';
import { createScaleReader } from './scale-reader.ts';

const kg = (value: number, stable: boolean): ScaleReading => ({ value, unit: 'kg', stable });

test.each<[string, string[], ScaleReading[]]>([
  ['a line in two pieces', ['ST,GS,+001.', '250kg\r\n'], [kg(1.25, true)]],
  ['small letters and pounds', ['us,nt,-0.5LB\r\n'], [{ value: -0.5, unit: 'lb', stable: false }]],
  ['noise', ['1.2kg\r\nUS,GS,+1.2 kg\r\nST,GS,1.250kg\r\n=5600.2000=\xff\r\n'], []],
  ['a record without its end', ['560.2000'], []],
  [
    'repeated weights, which become stable',
    ['560.2000=560.2000=537.1000=', '537.1000=ST,GS,+1.0kg\r\n537.1000=000.0000='],
    [kg(2.065, false), kg(2.065, false), kg(1.735, false), kg(1.735, false)].concat(
      kg(1, true),
      kg(1.735, true),
      kg(0, false),
    ),
  ],
])('a scale sends %s', (_what, chunks, expected) => {
  const readings: ScaleReading[] = [];
  const read = scaleLineReader(reading => readings.push(reading));
  for (const chunk of chunks) read(Buffer.from(chunk, 'latin1'));
  expect(readings).toEqual(expected);
});

/** Two ends of a serial line. */
async function serialLine(): Promise<{ till: string; scale: string; cable: ChildProcess }> {
  const folder = newFolder();
  const [till, scale] = [join(folder, 'till'), join(folder, 'scale')];
  const cable = spawn(
    'socat',
    [till, scale].map(end => `pty,raw,echo=0,link=${end}`),
  );
  onTestFinished(() => void cable.kill());
  await Promise.race([
    vi.waitFor(() => expect([till, scale].every(existsSync)).toBe(true), { timeout: 5000, interval: 20 }),
    once(cable, 'error').then(([error]) => Promise.reject(error)),
  ]);
  return { till, scale, cable };
}

// On Linux, `serialport` now and then misses that a port is gone, or reads a weight for the connection that was just
// closed. The test then starts anew.
test('a real port: connected, changed, closed while opening, and pulled out', { retry: 2 }, async () => {
  const [first, second] = await Promise.all([serialLine(), serialLine()]);
  const readings: ScaleReading[] = [];
  const onError = vi.fn();
  const reader = createScaleReader({ onReading: reading => readings.push(reading), onError });
  onTestFinished(() => reader.scaleDisconnect());
  const connect = (comPort: string, baudRate = 9600) => reader.scaleConnect({ comPort, baudRate });
  const seen = (...expected: ScaleReading[]) =>
    vi.waitFor(() => expect(readings.splice(0)).toEqual(expected), { timeout: 3000 });

  expect(await connect('')).toBe(false);
  expect(await connect(first.till, 0)).toBe(false);
  expect(await connect('/dev/none')).toBe(false);

  expect(await connect(first.till)).toBe(true);
  appendFileSync(first.scale, 'ST,GS,+001.250kg\r\n');
  await seen(kg(1.25, true));

  const connecting = connect(second.till);
  expect(await connect(first.till)).toBe(false);
  expect(await connecting).toBe(true);
  appendFileSync(first.scale, 'ST,GS,+009.000kg\r\n');
  appendFileSync(second.scale, '560.2000=');
  await seen(kg(2.065, false));

  reader.scaleDisconnect();
  const cancelled = connect(first.till);
  reader.scaleDisconnect();
  expect(await cancelled).toBe(false);
  // The port may still be closing.
  await vi.waitFor(async () => expect(await connect(first.till)).toBe(true), { timeout: 30_000 });
  appendFileSync(first.scale, 'US,NT,+000.500kg\r\n');
  await seen(kg(0.5, false));
  expect(onError).not.toHaveBeenCalled();
  first.cable.kill();
  await vi.waitFor(() => expect(onError).toHaveBeenCalled(), { timeout: 30_000 });
});
