/** The dashboard writes dates with a month's name in US English in both languages. */

const long = new Intl.DateTimeFormat('en-US', {
  weekday: 'long',
  month: 'long',
  day: 'numeric',
  year: 'numeric',
});

export const longDate = (date: Date): string => long.format(date);

/** Such as Mar 5. A date without a time is local. */
export const dayAndMonth = (text: string | undefined): string =>
  text
    ? new Date(text.length > 10 ? text : `${text}T00:00`).toLocaleDateString('en-US', {
        month: 'short',
        day: 'numeric',
      })
    : '-';
