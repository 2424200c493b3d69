import { latinDigits } from '../../../domain/digits.ts';
import { type Supplier } from '../../../domain/records/party.ts';

const MARKS = /[\u064B-\u0652\u0640]/g;

/** A text as it is compared: without what Arabic writers leave out or write one way or the other. */
export const foldText = (text: string): string =>
  latinDigits(text)
    .toLowerCase()
    .replace(MARKS, '')
    .replace(/[أإآٱ]/g, 'ا')
    .replace(/ة/g, 'ه')
    .replace(/ى/g, 'ي')
    .trim();

/** Those whose name contains the text, or whose phone number contains its digits. */
export function findSuppliers(suppliers: readonly Supplier[], text: string): readonly Supplier[] {
  const wanted = foldText(text);
  const digits = wanted.replace(/\D/g, '');
  if (!wanted) return suppliers;
  const hasDigits = (phone: string | null) => !!digits && (phone ?? '').replace(/\D/g, '').includes(digits);
  return suppliers.filter(
    ({ name, phoneNumber }) => foldText(name).includes(wanted) || hasDigits(phoneNumber),
  );
}
