import { deriveApiHost } from '../../../domain/hosted-store.ts';
import { localStore } from '../local-store.ts';
import { hostBridge } from './host-bridge.ts';

type ClientMode = 'pos' | 'full';
export type PlatformKind = 'android' | 'desktop' | 'browser';

const LOCAL_BACKEND = 'http://localhost:8082';
const DEVICE_KEY = 'sarvoDeviceId';

let simulatedTerminal = false;

/** Lets a plain browser behave like a terminal, as the client configuration may ask. */
export const simulateTerminal = (on: boolean): void => void (simulatedTerminal = on);

const withoutTrailingSlash = (url: string): string => url.replace(/\/+$/, '');

const isServedByBackend = (): boolean =>
  document.querySelector('meta[name="sarvo-served"]')?.getAttribute('content') === 'backend';

function addressForPage(page: Location): string {
  if (isServedByBackend()) return page.origin;
  const isLocal = !page.hostname || ['localhost', '127.0.0.1', '[::1]'].includes(page.hostname);
  const address = isLocal ? LOCAL_BACKEND : deriveApiHost(page.hostname);
  if (!address) throw new Error(`No backend is known for ${page.hostname}`);
  return address;
}

/** The backend's address without a trailing slash. Fails on a page whose backend can't be known. */
export const apiBaseUrl = (): string =>
  withoutTrailingSlash(hostBridge()?.apiBaseUrl ?? '') || addressForPage(location);

/** The full address of a backend path that begins with /api. */
export const apiUrl = (path: string): string => apiBaseUrl() + path;

/** "pos" on a terminal computer and on a phone, "full" elsewhere. */
export function clientMode(): ClientMode {
  const bridge = hostBridge();
  return (bridge ? bridge.mode === 'pos' : simulatedTerminal) ? 'pos' : 'full';
}

export function platformKind(): PlatformKind {
  const bridge = hostBridge();
  if (!bridge) return 'browser';
  return bridge.platform === 'android' ? 'android' : 'desktop';
}

export const currentTerminalName = (): string => hostBridge()?.terminalName ?? '';

/** This device's lasting identity. */
export function deviceId(): string {
  const stored = localStore.text(DEVICE_KEY);
  if (stored && /^[\w-]{8,64}$/.test(stored)) return stored;
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  const id = Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('');
  localStore.write(DEVICE_KEY, id);
  return id;
}
