import {
  type PrepareZXingModuleOptions,
  type ReadResult,
  prepareZXingModule,
  purgeZXingModule,
  readBarcodes,
} from 'zxing-wasm/reader';

export async function loadLibrary(overrides: PrepareZXingModuleOptions['overrides']): Promise<void> {
  try {
    await prepareZXingModule({ overrides, equalityFn: () => true, fireImmediately: true });
  } catch (error) {
    // Else the failure would be remembered and nothing loaded again.
    purgeZXingModule();
    throw error;
  }
}

export async function readPicture(picture: ImageData): Promise<string | undefined> {
  const [found] = await readBarcodes(picture, {
    formats: ['Code128', 'EAN13', 'EAN8', 'UPCA', 'UPCE', 'Code39', 'ITF', 'QRCode'],
    tryHarder: true,
    maxNumberOfSymbols: 1,
  });
  return found && asPrinted(found);
}

/** The library lengthens American codes to 13 digits; scanners, and so the catalogue, have them as they are printed. */
function asPrinted({ format, text, extra }: ReadResult): string {
  if (format === 'UPCE') return JSON.parse(extra).UPCE;
  return format === 'EAN13' ? text.replace(/^0/, '') : text;
}
