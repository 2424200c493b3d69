import { type Language } from '../../../domain/language.ts';
import { type Announcement } from '../../../domain/records/announcement.ts';
import { ltrIsolate } from '../../core/currency/party-debt.ts';

/** An announcement in the user's language, or in the other where only that was written. */
export interface AnnouncementCard {
  id?: string;
  title?: string;
  body?: string;
  /** Set when there is a picture. */
  imageUrl?: string;
  updatedAt?: string;
}

const MAX_CARDS = 3;

const firstOf = (...texts: unknown[]): string | undefined =>
  texts.map(text => (typeof text === 'string' ? text.trim() : '')).find(Boolean);

/** In an Arabic sentence the groups of a phone number would stand in reverse. */
const withPhones = (text?: string): string | undefined =>
  text?.replace(/(?:\+|\b0)\d[\d -]{5,}\d/g, ltrIsolate);

export function cardsFor(answer: { announcements?: unknown } | null, language: Language): AnnouncementCard[] {
  const items: unknown[] = Array.isArray(answer?.announcements) ? answer.announcements : [];
  return items
    .filter((item): item is Partial<Announcement> => typeof item === 'object' && item !== null)
    .map(({ id, titleAr, titleEn, bodyAr, bodyEn, imageUrl, updatedAt }) => ({
      id,
      title: language === 'ar' ? firstOf(titleAr, titleEn) : firstOf(titleEn, titleAr),
      body: withPhones(language === 'ar' ? firstOf(bodyAr, bodyEn) : firstOf(bodyEn, bodyAr)),
      imageUrl,
      updatedAt,
    }))
    .filter(({ title, imageUrl }) => title || imageUrl)
    .slice(0, MAX_CARDS);
}
