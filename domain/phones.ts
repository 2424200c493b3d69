import { latinDigits } from './digits.ts';

/** A phone number as it is compared: 0944 123 456, +963944123456 and 00963944123456 are one. */
export const phoneKey = (phone: string | null | undefined): string =>
  latinDigits(phone ?? '')
    .replace(/\D/g, '')
    .replace(/^00/, '')
    .replace(/^963/, '')
    .replace(/^0+/, '');
