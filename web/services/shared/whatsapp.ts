import { latinDigits } from '../../../domain/digits.ts';

/** Opens a chat with that number and the text typed in; null without a number. */
export function whatsAppLink(phone: string | null | undefined, text: string): string | null {
  const digits = latinDigits(phone ?? '').replace(/\D/g, '');
  if (!digits) return null;
  const number = digits.startsWith('00')
    ? digits.slice(2)
    : /^09\d{8}$/.test(digits)
      ? `963${digits.slice(1)}`
      : digits;
  return `https://wa.me/${number}?text=${encodeURIComponent(text)}`;
}
