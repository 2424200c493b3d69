import { SUFFIX } from '../../../domain/hosted-store.ts';
import { type MobileConfig } from '../../core/environment/phone-bridge.ts';

/** What is typed to reach a server: a store's link, or the address and port of the shop's computer. */
export interface ServerFields {
  mode: 'online' | 'local';
  link: string;
  host: string;
  port: string;
}

const nothingTyped: ServerFields = { mode: 'online', link: '', host: '', port: '' };
const apiHost = new RegExp(`^([a-z\\d-]+)-api${SUFFIX.replaceAll('.', '\\.')}$`, 'i');

/** The fields as they have to be typed to reach the saved server again. */
export function fieldsOf(saved: MobileConfig | null): ServerFields {
  if (!saved) return nothingTyped;
  const { host, port, scheme } = saved;
  const isHosted = host.toLowerCase().replace(/\.$/, '').endsWith(SUFFIX);
  if (scheme !== 'https' && !isHosted) return { ...nothingTyped, mode: 'local', host, port: String(port) };
  const isUsualPort = port === 443;
  const code = isUsualPort && apiHost.exec(host)?.[1];
  return { ...nothingTyped, link: code || `https://${host}${isUsualPort ? '' : `:${port}`}` };
}

const LONGEST_NAME = 60;

/** The phone's model, under which its sales are recorded. */
export function defaultPhoneName(userAgent: string): string {
  const model = /Android[^;)]*;\s*([^;)]*)/.exec(userAgent)?.[1] ?? '';
  const name = model.replace(/\s+Build\/.*$/, '').trim();
  // Browsers that hide the model say "K"; a web view without one says "wv".
  return ['', 'k', 'wv'].includes(name.toLowerCase()) ? 'Phone' : name.slice(0, LONGEST_NAME);
}
