export type Language = 'ar' | 'en';

/** What somebody reads, in both languages. */
export type Text = readonly [en: string, ar: string];

export const inLanguage = ([en, ar]: Text, language: Language): string => (language === 'ar' ? ar : en);
