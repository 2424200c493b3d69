import { type Content, Html, html } from './html.ts';
import { type Stationery, isRightToLeft } from './stationery.ts';

/** A whole document that needs nothing from outside itself. */
export const documentMarkup = (
  stationery: Stationery,
  { title, styles, body }: { title: string; styles: string; body: Content },
): string =>
  html`<!doctype html>
    <html lang="${stationery.language}" dir="${isRightToLeft(stationery) ? 'rtl' : 'ltr'}">
      <head>
        <meta charset="utf-8" />
        <title>${title}</title>
        <style>
          ${new Html(stationery.fontFaces ?? '')} ${new Html(commonStyles)} ${new Html(styles)}
        </style>
      </head>
      <body>
        ${body}
      </body>
    </html>`.markup;

const commonStyles = `
  *, ::before, ::after { box-sizing: border-box; margin: 0; padding: 0; }
  html { -webkit-print-color-adjust: exact; print-color-adjust: exact; }
  body { font-family: Arial, Helvetica, Document, sans-serif; font-variant-numeric: tabular-nums; }
  bdi[dir='ltr'], .whole { white-space: nowrap; }
  img, svg { display: block; }
  .r-icon { width: 1em; height: 1em; flex: none; fill: none; stroke: currentColor; stroke-width: 2.2;
    stroke-linecap: round; stroke-linejoin: round; }
`;

/** The logo, if it is a picture that the document carries itself. */
export const logoPicture = ({ logo }: Stationery, style: string): Html | null =>
  logo?.startsWith('data:image/') ? html`<img class="${style}" src="${logo}" alt="" />` : null;

const icon = (drawing: string) => new Html(`<svg class="r-icon" viewBox="0 0 24 24">${drawing}</svg>`);

export const globeIcon = icon(
  '<circle cx="12" cy="12" r="10"/><path d="M2 12h20M12 2a15 15 0 0 1 0 20 15 15 0 0 1 0-20"/>',
);
export const phoneIcon = icon(
  '<path d="M22 17v3a2 2 0 0 1-2.2 2A19.8 19.8 0 0 1 2 4.2 2 2 0 0 1 4 2h3a2 2 0 0 1 2 1.7l.7 2.8a2 2 0 0 1-.5 2L8 9.8a16 16 0 0 0 6.2 6.2l1.3-1.2a2 2 0 0 1 2-.5l2.8.7A2 2 0 0 1 22 17z"/>',
);
export const addressIcon = icon(
  '<path d="M20 10c0 6-8 12-8 12s-8-6-8-12a8 8 0 0 1 16 0z"/><circle cx="12" cy="10" r="3"/>',
);
