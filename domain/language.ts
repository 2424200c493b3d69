export type Language = 'ar' | 'en';

/** What somebody reads, in both languages. */
export type Text = readonly [en: string, ar: string];

/** From which side it is read, so that where it doesn't fit, its end is cut and not its beginning. */
export const sideOf = (text: string): 'rtl' | 'ltr' =>
  /^\P{L}*\p{Script=Arabic}/u.test(text) ? 'rtl' : 'ltr';

export const inLanguage = ([en, ar]: Text, language: Language): string => (language === 'ar' ? ar : en);
