import { ltr } from './formats.ts';
import { type Html, html } from './html.ts';
import { globeIcon, phoneIcon } from './markup.ts';
import { type Stationery, textsIn } from './stationery.ts';
import { documentTexts } from './texts.ts';

/** Which program has printed this, and where its maker is found. */
export function brandFooter(stationery: Stationery): Html {
  const t = textsIn(documentTexts, stationery);
  const { website, phone } = stationery.maker ?? {};
  return html`
    <p class="brand">${t('sarvoFooterBrand')}</p>
    ${
      (website || phone) &&
      html`<p class="maker">
        ${website && html`<span>${globeIcon}${ltr(website)}</span>`}
        ${phone && html`<span>${phoneIcon}${ltr(phone)}</span>`}
      </p>`
    }
  `;
}

export const brandFooterStyles = `
  .brand { font-weight: 700; text-align: center; }
  .maker { display: flex; flex-wrap: wrap; justify-content: center; gap: 0.5mm 2.5mm; margin-top: 0.5mm; font-weight: 500; }
  .maker span { display: inline-flex; align-items: center; gap: 0.8mm; }
`;
