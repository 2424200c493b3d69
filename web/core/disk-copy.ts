import { type KeptName } from './kept-on-device.ts';

/**
 * The browser writes its local store to the disk when it likes, up to minutes later: a power cut takes the sales of those
 * minutes along. So everything is also put where the browser promises to write at once, and comes from there when the
 * local store turns out to be older.
 */
interface Entry {
  /** Counts what was written, so that it can be told which of the two is newer. */
  order: number;
  /** Null once it was removed. */
  text: string | null;
}

const STORE = 'kept';
const ORDER: KeptName = 'sarvo_written';
const PATIENCE_MS = 10_000;

let opened: Promise<IDBDatabase> | undefined;
let lastOrder = 0;
let written: Promise<unknown> = Promise.resolve();

const asPromise = <Result>(request: IDBRequest<Result>): Promise<Result> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

function open(): Promise<IDBDatabase> {
  if (opened) return opened;
  const request = indexedDB.open('sarvo', 1);
  request.onupgradeneeded = () => request.result.createObjectStore(STORE);
  opened = asPromise(request).then(database => {
    // The browser closes it when it clears the disk, say.
    database.onclose = () => (opened = undefined);
    return database;
  });
  opened.catch(() => (opened = undefined));
  return opened;
}

async function put(name: string, entry: Entry): Promise<void> {
  const transaction = (await open()).transaction(STORE, 'readwrite', { durability: 'strict' });
  transaction.objectStore(STORE).put(entry, name);
  await new Promise<void>((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
  });
}

const within = <Result>(time: number, work: Promise<Result>): Promise<Result> =>
  new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error('The disk doesn’t answer')), time);
    work.then(resolve, reject).finally(() => clearTimeout(timer));
  });

const hasDisk = (): boolean => typeof indexedDB !== 'undefined';

/** Copies what the local store has just taken. */
export function copyToDisk(name: string, text: string | null): void {
  if (!hasDisk()) return;
  lastOrder = Math.max(lastOrder, Number(localStorage.getItem(ORDER))) + 1;
  written = put(name, { order: lastOrder, text });
  written.catch(() => {});
  try {
    localStorage.setItem(ORDER, String(lastOrder));
  } catch {
    // In a full store the number stays behind: the copy then counts as the newer one, and holds the same.
  }
}

/** Resolves once the last thing that was stored can't be lost any more; fails when the disk refuses it. */
export const isOnDisk = async (): Promise<void> => void (await within(PATIENCE_MS, written));

async function newerEntries(): Promise<[string, Entry][]> {
  const store = (await open()).transaction(STORE).objectStore(STORE);
  const [names, entries] = await Promise.all([
    asPromise(store.getAllKeys()),
    asPromise(store.getAll() as IDBRequest<Entry[]>),
  ]);
  const known = Number(localStorage.getItem(ORDER));
  return names
    .map((name, index): [string, Entry] => [String(name), entries[index]])
    .filter(([, { order }]) => order > known);
}

/**
 * Gives the local store back what it lost. Runs before anything reads it, and waits for a disk that is busy after a power
 * cut: what is written without it takes the place of what was kept.
 */
export async function recoverFromDisk(): Promise<void> {
  if (!hasDisk()) return;
  try {
    const lost = await within(PATIENCE_MS, newerEntries());
    for (const [name, { text }] of lost) {
      if (text === null) localStorage.removeItem(name);
      else localStorage.setItem(name, text);
    }
    if (lost.length) localStorage.setItem(ORDER, String(Math.max(...lost.map(([, { order }]) => order))));
  } catch {
    // Without the copy there is what the local store has.
  }
}
