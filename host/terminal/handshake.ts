import type { Message } from '../texts.ts';
import { apiBaseUrlFor, type TerminalConfig } from './terminal-config.ts';

const TIMEOUT_MS = 5000;

/** Asks whether the shop's server answers; gives what is wrong, or nothing. */
export async function checkHandshake(config: TerminalConfig): Promise<Message | undefined> {
  try {
    const response = await fetch(`${apiBaseUrlFor(config)}/api/pos/handshake`, {
      signal: AbortSignal.timeout(TIMEOUT_MS),
    });
    if (!response.ok) {
      return [
        `Server responded with an error (HTTP ${response.status}).`,
        `أجاب الخادم بخطأ (HTTP ${response.status}).`,
      ];
    }
    const { reachable } = (await response.json()) as { reachable?: boolean };
    if (reachable) return undefined;
    return ['Could not reach a Sarvo server at that address.', 'لا يوجد خادم سرفو على هذا العنوان.'];
  } catch {
    const server = `${config.host}:${config.port}`;
    return [
      `Could not reach ${server} — check the server address and try again.`,
      `تعذّر الوصول إلى ${server} — تحقق من عنوان الخادم وحاول مجدداً.`,
    ];
  }
}
