function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** The file name that an answer suggests, without any folders. */
export function parseContentDispositionFilename(header: string | null | undefined): string | null {
  if (!header) return null;
  const extended = /filename\*\s*=\s*UTF-8''([^;]*)/i.exec(header)?.[1];
  const plain = /filename\s*=\s*(?:"([^"]*)"|([^;]*))/i.exec(header);
  const name = extended ? decoded(extended.trim()) : (plain?.[1] ?? plain?.[2] ?? '');
  return name.trim().replace(/^.*[/\\]/, '') || null;
}
