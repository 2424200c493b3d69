/** The document's title as a file can be called, without an ending. */
export function documentName(html: string): string {
  const [, title = ''] = /<title>([^<]*)<\/title>/.exec(html) ?? [];
  return (
    title
      .trim()
      .replace(/[<>:"/\\|?*]/g, '-')
      .trim() || 'Document'
  );
}
