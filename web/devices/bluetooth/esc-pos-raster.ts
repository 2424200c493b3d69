/** Pictures as the bytes that make a receipt printer print them, dot by dot. */

const PRINTER_DPI = 203;
const CSS_DPI = 96;
/** At this scale one pixel of a drawn document is one dot of the printer. */
export const RENDER_SCALE = PRINTER_DPI / CSS_DPI;
const DEFAULT_DOTS = 576;
const DEFAULT_BAND_ROWS = 24;
/** The mean of red, green and blue below which a pixel is ink. */
const INK_THRESHOLD = 176;
/** Feeds the last line past the tear bar. */
const TAIL_FEED_DOTS = 200;

const ESC = 0x1b;
const GS = 0x1d;

/** Red, green, blue and alpha of each pixel, row by row. */
export type Picture = Pick<ImageData, 'data' | 'width' | 'height'>;

export const cssWidthForDots = (dots: number): number => (dots || DEFAULT_DOTS) / RENDER_SCALE;

export function isInk(pixels: ArrayLike<number>, offset: number): boolean {
  const [red = 0, green = 0, blue = 0, alpha = 0] = [0, 1, 2, 3].map(part => pixels[offset + part]);
  return alpha >= 128 && (red + green + blue) / 3 < INK_THRESHOLD;
}

/** Eight dots to a byte, the leftmost in its highest bit. */
export function packRow({ data, width }: Picture, y: number, dots: number): Uint8Array {
  const row = new Uint8Array(dots / 8);
  for (let x = 0; x < Math.min(dots, width); x++) {
    if (isInk(data, (y * width + x) * 4)) row[x >> 3]! |= 0x80 >> (x & 7);
  }
  return row;
}

const word = (value: number): number[] => [value & 0xff, value >> 8];

/** One print command for each band of rows, since printers have little memory. */
export function rasterChunks(picture: Picture, dots: number, bandRows = DEFAULT_BAND_ROWS): Uint8Array[] {
  const bands: Uint8Array[] = [];
  for (let top = 0; top < picture.height; top += bandRows) {
    const rows = Math.min(bandRows, picture.height - top);
    const command = [GS, 0x76, 0x30, 0, ...word(dots / 8), ...word(rows)];
    const packed = Array.from({ length: rows }, (_, row) => packRow(picture, top + row, dots));
    bands.push(joined([command, ...packed]));
  }
  return bands;
}

const asByte = (value: number): number => Math.min(255, Math.max(0, Math.round(value) || 0));

const initCommand = (): Uint8Array => Uint8Array.of(ESC, 0x40);
export const feedLines = (lines: number): Uint8Array => Uint8Array.of(ESC, 0x64, asByte(lines));
export const feedDots = (dots: number): Uint8Array => Uint8Array.of(ESC, 0x4a, asByte(dots));
const cutCommand = (): Uint8Array => Uint8Array.of(GS, 0x56, 0x42, 0);

/** A whole print job. */
export const rasterToEscPos = (
  picture: Picture,
  dots: number,
  { cut = false, bandRows = DEFAULT_BAND_ROWS } = {},
): Uint8Array =>
  joined([
    initCommand(),
    ...rasterChunks(picture, dots, bandRows),
    feedDots(TAIL_FEED_DOTS),
    cut ? cutCommand() : [],
  ]);

function joined(parts: readonly ArrayLike<number>[]): Uint8Array {
  const bytes = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let offset = 0;
  for (const part of parts) {
    bytes.set(part, offset);
    offset += part.length;
  }
  return bytes;
}
