import { type TextValues, fillText } from '../../domain/fill-text.ts';

/** A message for the user, in both languages. `{name}` is filled from the refusal's fields. */
export type Message = readonly [en: string, ar: string];

/** Says no to a request: the transaction is rolled back and the user reads why. */
export class Refusal extends Error {
  readonly status: number;
  readonly code: string;
  readonly text: Message;
  readonly fields: Record<string, unknown>;

  constructor(status: number, code: string, text: Message, fields: Record<string, unknown>) {
    super(`${code}: ${text[0]}`);
    this.status = status;
    this.code = code;
    this.text = text;
    this.fields = fields;
  }

  body(language: 'en' | 'ar'): Record<string, unknown> {
    const text = this.text[language === 'ar' ? 1 : 0];
    const message = fillText(text, this.fields as TextValues, language);
    return { ...this.fields, code: this.code, message };
  }
}

export const refuse = (
  status: number,
  code: string,
  text: Message,
  fields: Record<string, unknown> = {},
): Refusal => new Refusal(status, code, text, fields);

export const invalid = (text: Message, fields?: Record<string, unknown>): Refusal =>
  refuse(400, 'VALIDATION_FAILED', text, fields);

export const notFound = (): Refusal =>
  refuse(404, 'NOT_FOUND', [
    'This record no longer exists. Refresh the page.',
    'هذا السجل لم يعد موجوداً. حدّث الصفحة.',
  ]);

export const forbidden = (): Refusal =>
  refuse(403, 'FORBIDDEN', [
    'You don’t have the right to do this. Ask an administrator.',
    'لا تملك صلاحية القيام بذلك. اطلبها من المدير.',
  ]);
