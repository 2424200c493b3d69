import { one } from './db.ts';

/** The next number of a sequence that starts at 1. */
export const nextNumber = (name: string): number =>
  one<{ value: number }>(
    `INSERT INTO counters (name, value) VALUES (:name, 1)
     ON CONFLICT (name) DO UPDATE SET value = value + 1 RETURNING value`,
    { name },
  )!.value;

export const lastNumber = (name: string): number =>
  one<{ value: number }>('SELECT value FROM counters WHERE name = :name', { name })?.value ?? 0;
