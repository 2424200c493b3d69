import { Html } from '../../../domain/documents/html.ts';

/** Draws a code as bars with the code below them. Nothing where it can't be drawn, as with Arabic letters. */
export async function drawBarcode(code: string): Promise<Html | null> {
  const { default: draw } = await import('jsbarcode');
  const picture = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  try {
    draw(picture, code, { format: 'CODE128', fontSize: 13, height: 42, margin: 4 });
    return new Html(picture.outerHTML);
  } catch {
    return null;
  }
}
