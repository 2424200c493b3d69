/** How urgent it is to sell goods, by the days that are left until their expiry date: so many or fewer. */
export const EXPIRY_DAYS = { EXPIRED: -1, CRITICAL: 7, WARNING: 14, SOON: 30 } as const;

export type ExpirySeverity = keyof typeof EXPIRY_DAYS;
