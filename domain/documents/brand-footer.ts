import { ltr } from './formats.ts';
import { type Html, html } from './html.ts';
import { globeIcon, phoneIcon } from './markup.ts';
import { type Stationery, maker, textsIn } from './stationery.ts';
import { documentTexts } from './texts.ts';

/** Who made the program that prints this. */
export function brandFooter(stationery: Stationery): Html {
  const t = textsIn(documentTexts, stationery);
  return html`
    <p class="brand">${t('sarvoFooterBrand')}</p>
    <p class="maker">
      <span>${globeIcon}${ltr(maker.website)}</span>
      <span>${phoneIcon}${ltr(maker.phone)}</span>
    </p>
  `;
}

export const brandFooterStyles = `
  .brand { font-weight: 700; text-align: center; }
  .maker { display: flex; flex-wrap: wrap; justify-content: center; gap: 0.5mm 2.5mm; margin-top: 0.5mm; font-weight: 500; }
  .maker span { display: inline-flex; align-items: center; gap: 0.8mm; }
`;
