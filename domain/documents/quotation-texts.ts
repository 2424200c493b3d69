import type { Text } from '../language.ts';

/** The states of a price offer, on the screen and on paper. */
export const quotationTexts = {
  description: ['Description', 'الوصف'],
  offerFor: ['To', 'إلى'],
  quotationAccepted: ['Accepted', 'مقبول'],
  quotationDraft: ['Draft', 'مسودة'],
  quotationExpired: ['Expired', 'منتهي'],
  quotationRejected: ['Rejected', 'مرفوض'],
  quotationSent: ['Sent', 'مُرسل'],
  quotationStatus: ['Status', 'الحالة'],
  validUntil: ['Valid Until', 'صالح حتى'],
} as const satisfies Readonly<Record<string, Text>>;

export const quotationStatusKeys = {
  DRAFT: 'quotationDraft',
  SENT: 'quotationSent',
  ACCEPTED: 'quotationAccepted',
  REJECTED: 'quotationRejected',
  EXPIRED: 'quotationExpired',
} as const;
