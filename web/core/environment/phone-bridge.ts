import { localStore } from '../local-store.ts';
import { hostBridge } from './host-bridge.ts';
import { type Scheme, normaliseServerInput } from './server-connect.ts';

/** The server that a phone was connected to. */
export interface MobileConfig {
  host: string;
  port: number;
  terminalName: string;
  scheme: Scheme;
}

const STORE_KEY = 'sarvoMobileConfig';

const isStoredConfig = (
  value: unknown,
): value is Pick<MobileConfig, 'host' | 'port'> & Partial<MobileConfig> =>
  typeof value === 'object' &&
  value !== null &&
  typeof (value as MobileConfig).host === 'string' &&
  typeof (value as MobileConfig).port === 'number';

export function readMobileConfig(): MobileConfig | null {
  const stored = localStore.read(STORE_KEY, isStoredConfig);
  if (!stored) return null;
  const { host, port, terminalName, scheme } = stored;
  return {
    host,
    port,
    terminalName: typeof terminalName === 'string' ? terminalName : '',
    scheme: scheme === 'https' ? 'https' : 'http',
  };
}

export const saveMobileConfig = (config: MobileConfig): boolean => localStore.write(STORE_KEY, config);

export const clearMobileConfig = (): void => localStore.remove(STORE_KEY);

/** The plug-ins that the phone app's shell offers to its page. */
interface PhoneShell {
  getPlatform?(): string;
  Plugins?: Record<string, unknown>;
}

export const phoneShell = (): PhoneShell | undefined => (globalThis as { Capacitor?: PhoneShell }).Capacitor;

function isNativeAndroid(): boolean {
  try {
    return phoneShell()?.getPlatform?.() === 'android';
  } catch {
    return false;
  }
}

/** Makes the phone app a till of its saved server. Runs once, before the screens start. */
export function installPhoneBridge(): void {
  if (hostBridge() || !isNativeAndroid()) return;
  const config = readMobileConfig();
  const server = config && normaliseServerInput(config);
  globalThis.sarvo = {
    apiBaseUrl: server?.ok ? server.apiBaseUrl : '',
    mode: 'pos',
    platform: 'android',
    terminalName: config?.terminalName ?? '',
  };
}
