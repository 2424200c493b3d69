import { counted } from '../../../domain/plurals.ts';

export type Language = 'ar' | 'en';

export type Text = readonly [en: string, ar: string];

/** A folder's visible texts by key, English and Arabic side by side. */
export type Texts<Key extends string = string> = Readonly<Record<Key, Text>>;

/** Keeps the keys as types, so that a text that doesn't exist is a type error where it is used. */
export const defineTexts = <Key extends string>(texts: Texts<Key>): Texts<Key> => texts;

export type TextValues = Readonly<Record<string, string | number>>;

/** Plain numbers and words of the page's own direction can't mix up a line; all else is set apart. */
const FITS = {
  ar: /^(\d[\d.,]*|\p{Script=Arabic}([\p{Script=Arabic}\s]*\p{Script=Arabic})?)?$/u,
  en: /^\P{Script=Arabic}*$/u,
};

const isolated = (value: string, language: Language): string =>
  FITS[language].test(value) ? value : `\u2068${value}\u2069`;

/** Fills `{name}` and `{{name}}`, and `{count|invoice|invoices}` with the number and the form that it takes. */
export const fillText = (text: string, values: TextValues, language: Language): string =>
  text.replace(
    /(#?)\{\{?(\w+)(?:\|([^{}]*))?\}?\}/g,
    (placeholder, mark: string, name: string, forms?: string) => {
      const value = values[name];
      if (value === undefined) return placeholder;
      if (forms) return mark + counted(value, forms.split('|'), language);
      return isolated(`${mark}${value}`, language);
    },
  );
