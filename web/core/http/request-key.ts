import { contentOf } from '../../../domain/request-content.ts';
import { localStore } from '../local-store.ts';

/** The rate may be a new one meanwhile, which the backend refuses if it has recorded the request. */
const textOf = (request: unknown): string => contentOf({ ...(request as object), currencyRate: undefined });

/** A new `idempotencyKey`: it works on pages without https, too. */
export const newRequestKey = (): string =>
  Array.from(crypto.getRandomValues(new Uint32Array(4)), part => part.toString(36)).join('-');

/**
 * Keeps the key of a request that may have to be sent again, where `ApiService.record` isn't enough: for a change of
 * something recorded, and for a step that isn't repeated when a later one fails. Another request gets another key.
 */
export class LastingKey {
  private last = { request: '', key: '' };

  of(request: object): string {
    const text = textOf(request);
    if (text !== this.last.request) this.last = { request: text, key: newRequestKey() };
    return this.last.key;
  }
}

const STORE_KEY = 'sarvo_unanswered';
/** Whoever records the same much later means another one. */
const KEPT_FOR = 3_600_000;

type Keys = Record<string, { key: string; at: number }>;

const isKeys = (value: unknown): value is Keys => typeof value === 'object' && value !== null;

function storedKeys(): Keys {
  const keys = Object.entries(localStore.read(STORE_KEY, isKeys) ?? {});
  return Object.fromEntries(keys.filter(([, kept]) => Math.abs(Date.now() - kept?.at) < KEPT_FOR));
}

/**
 * The keys of what was sent and not answered yet. They outlast dialog, page and window, so that whoever comes back and
 * records the same again doesn't record it twice.
 */
export const unanswered = {
  keyOf(path: string, body: unknown, proposed = newRequestKey()): string {
    const keys = storedKeys();
    const known = (keys[path + textOf(body)] ??= { key: proposed, at: Date.now() });
    localStore.write(STORE_KEY, keys);
    return known.key;
  },

  forget(path: string, body: unknown): void {
    const { [path + textOf(body)]: _, ...others } = storedKeys();
    localStore.write(STORE_KEY, others);
  },

  /** Something was undone: the same once more is another one. */
  clear: (): void => localStore.remove(STORE_KEY),
};
