import type { Text } from '../domain/language.ts';

/** What keeps the application from starting, in words for the user. */
export class StartupFault extends Error {
  readonly text: Text;

  constructor(text: Text, cause?: unknown) {
    super(text[0], { cause });
    this.text = text;
  }
}

export const UNEXPECTED: Text = [
  'Sarvo couldn’t start because of an unexpected fault. The logs say why.',
  'تعذّر تشغيل سرفو بسبب خلل غير متوقع. السبب في السجلات.',
];
