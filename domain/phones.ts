import { latinDigits } from './digits.ts';

/** A phone number without what people write it with: "0933 111-222" and "٠٩٣٣١١١٢٢٢" are 0933111222. */
export const plainPhone = (typed: string | null | undefined): string =>
  latinDigits(typed ?? '').replace(/[\s\p{Cf}()./\-–]/gu, '');

export const isPhoneNumber = (typed: string): boolean => /^\+?\d{7,15}$/.test(plainPhone(typed));

/** A phone number as it is compared: 0944 123 456, +963944123456 and 00963944123456 are one. */
export const phoneKey = (phone: string | null | undefined): string =>
  latinDigits(phone ?? '')
    .replace(/\D/g, '')
    .replace(/^00/, '')
    .replace(/^963/, '')
    .replace(/^0+/, '');

/** What a search looks for in phone numbers; empty for a text that is no part of one. */
export const phonePart = (typed: string): string =>
  /^\+?\d{3,}$/.test(plainPhone(typed)) ? phoneKey(typed) : '';
