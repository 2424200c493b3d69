let read = () => new Date();

/** Local time without a zone, as the whole system writes moments: 2026-12-25T09:30:00 */
export const localDateTime = (date: Date): string => {
  const pad = (part: number) => String(part).padStart(2, '0');
  const day = `${date.getFullYear()}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`;
  return `${day}T${pad(date.getHours())}:${pad(date.getMinutes())}:${pad(date.getSeconds())}`;
};

export const clock = (): Date => read();
export const now = (): string => localDateTime(read());
export const today = (): string => now().slice(0, 10);

/** Lets generated shops and tests live on other days. */
export const setClock = (source: () => Date): void => {
  read = source;
};
