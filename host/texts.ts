/** Words for the user, who may read either language before the screens know which one. */
export type Message = readonly [en: string, ar: string];

/** What keeps the application from starting, in words for the user. */
export class StartupFault extends Error {
  readonly text: Message;

  constructor(text: Message, cause?: unknown) {
    super(text[0], { cause });
    this.text = text;
  }
}

export const UNEXPECTED: Message = [
  'Sarvo couldn’t start because of an unexpected fault. The logs say why.',
  'تعذّر تشغيل سرفو بسبب خلل غير متوقع. السبب في السجلات.',
];
