import { one, run } from './db.ts';

/** The shop's settings: one JSON value per key, with defaults for what was never saved. */
export function readSettings<Settings extends object>(key: string, defaults: Settings): Settings {
  const row = one<{ value: string }>('SELECT value FROM settings WHERE key = :key', { key });
  return row ? { ...defaults, ...JSON.parse(row.value) } : defaults;
}

export function saveSettings(key: string, settings: object): void {
  run(
    `INSERT INTO settings (key, value) VALUES (:key, :value)
     ON CONFLICT (key) DO UPDATE SET value = excluded.value`,
    { key, value: JSON.stringify(settings) },
  );
}
