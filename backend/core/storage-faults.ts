import type { Text } from '../../domain/language.ts';

const LOCKED: Text = [
  'Another program is using the shop’s database. Close it.',
  'برنامج آخر يستخدم قاعدة بيانات المحل. أغلقه.',
];
const DAMAGED: Text = ['The shop’s database is damaged.', 'قاعدة بيانات المحل تالفة.'];

const FULL = 13;
/** By SQLite's primary result codes. */
const reasons: Readonly<Record<number, Text>> = {
  5: LOCKED,
  6: LOCKED,
  8: [
    'The shop’s database is write-protected. Allow Sarvo to change the file and its folder.',
    'قاعدة بيانات المحل محمية من الكتابة. اسمح لسرفو بتعديل الملف ومجلده.',
  ],
  10: [
    'The disk of the shop’s computer can’t be read or written.',
    'تعذّرت القراءة من قرص حاسوب المحل أو الكتابة عليه.',
  ],
  11: DAMAGED,
  [FULL]: [
    'The disk of the shop’s computer is full. Free some space.',
    'قرص حاسوب المحل ممتلئ. أفرغ بعض المساحة.',
  ],
  14: [
    'The shop’s database can’t be opened. Allow Sarvo to change the file and its folder.',
    'تعذّر فتح قاعدة بيانات المحل. اسمح لسرفو بتعديل الملف ومجلده.',
  ],
  26: DAMAGED,
};

/** What keeps the database from working, in words for the user; nothing for any other error. */
export function storageFault(error: unknown): Text | undefined {
  const { errcode = 0, code } = (error ?? {}) as { errcode?: number; code?: unknown };
  return reasons[code === 'ENOSPC' ? FULL : errcode & 0xff];
}

export const isDamaged = (error: unknown): boolean => storageFault(error) === DAMAGED;

export const isLocked = (error: unknown): boolean => storageFault(error) === LOCKED;
