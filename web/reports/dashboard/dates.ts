/** The dashboard writes dates with a month's name in US English in both languages. */

const long = new Intl.DateTimeFormat('en-US', {
  weekday: 'long',
  month: 'long',
  day: 'numeric',
  year: 'numeric',
});

export const longDate = (date: Date): string => long.format(date);
