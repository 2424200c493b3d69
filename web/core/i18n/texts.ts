import { type Text } from '../../../domain/language.ts';

/** A folder's visible texts by key, English and Arabic side by side. */
export type Texts<Key extends string = string> = Readonly<Record<Key, Text>>;

/** Keeps the keys as types, so that a text that doesn't exist is a type error where it is used. */
export const defineTexts = <Key extends string>(texts: Texts<Key>): Texts<Key> => texts;
