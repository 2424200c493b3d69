import { expect, it } from 'vitest';
import { type Language } from '../../../domain/language.ts';
import { cardsFor } from './announcement-cards.ts';

it('cards are in the user’s language where there is one; three are enough', () => {
  const announcements = [
    null,
    { id: 'empty', bodyEn: 'No title' },
    { id: '1', titleAr: ' ', titleEn: ' English ', bodyAr: 'نص', bodyEn: 'Text' },
    { id: '2', imageUrl: 'x' },
    { id: '3', titleAr: 'خبر', titleEn: 'News' },
    { id: '4', titleEn: 'Fourth' },
  ];
  const shown = (language: Language) =>
    cardsFor({ announcements }, language).map(({ id, title, body }) => [id, title, body]);
  expect(shown('ar')).toEqual([
    ['1', 'English', 'نص'],
    ['2', undefined, undefined],
    ['3', 'خبر', undefined],
  ]);
  expect(shown('en')[2]).toEqual(['3', 'News', undefined]);
  expect(cardsFor({ announcements: 'none' }, 'en')).toEqual([]);
});
