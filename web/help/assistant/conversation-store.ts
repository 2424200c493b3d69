import { type KeptName } from '../../core/kept-on-device.ts';
import { type HelpMessage } from './help-service.ts';

const KEY: KeptName = 'sv_help_chat';

/** Outlives a reload of the screens, not a restart. The store may be missing, full or hold anything. */
export function readConversation(): HelpMessage[] {
  try {
    const stored: unknown = JSON.parse(sessionStorage.getItem(KEY) ?? '[]');
    return Array.isArray(stored) ? stored.filter(isMessage) : [];
  } catch {
    return [];
  }
}

export function storeConversation(messages: readonly HelpMessage[]): void {
  try {
    sessionStorage.setItem(KEY, JSON.stringify(messages));
  } catch {
    // The conversation goes on without it.
  }
}

const isText = (value: unknown): value is string => typeof value === 'string';

function isMessage(value: unknown): value is HelpMessage {
  if (typeof value !== 'object' || value === null) return false;
  const { kind, text, articleId, articleIds } = value as Record<string, unknown>;
  if (kind === 'user') return isText(text);
  if (kind === 'answer') return isText(articleId);
  if (kind === 'choices') return Array.isArray(articleIds) && articleIds.every(isText);
  return kind === 'notFound' || kind === 'welcome';
}
