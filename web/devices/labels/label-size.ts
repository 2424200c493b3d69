interface LabelSize {
  key: string;
  widthMm: number;
  heightMm: number;
}

export const LABEL_SIZES: readonly LabelSize[] = [
  { key: '40x30', widthMm: 40, heightMm: 30 },
  { key: '50x30', widthMm: 50, heightMm: 30 },
  { key: '50x40', widthMm: 50, heightMm: 40 },
];

const MIN_LABEL_MM = 10;
const MAX_LABEL_MM = 150;

/** A side of a label as it can be printed, in whole millimetres. */
export const labelSide = (typed: number | null): number =>
  Math.min(MAX_LABEL_MM, Math.max(MIN_LABEL_MM, Math.round(typed ?? 0)));

export const copiesOf = (typed: number | null): number => Math.max(0, Math.floor(typed ?? 0));
