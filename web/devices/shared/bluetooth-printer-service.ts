import { Injectable } from '@angular/core';
import { type RollWidth, rollOf } from '../../../domain/papers.ts';
import { platformKind } from '../../core/environment/environment.ts';
import { phoneShell } from '../../core/environment/phone-bridge.ts';
import { localStore } from '../../core/local-store.ts';
import { drawDocument } from '../bluetooth/draw-document.ts';
import { rasterToEscPos } from '../bluetooth/esc-pos-raster.ts';

export interface BluetoothPrinterChoice {
  address: string;
  name: string;
  widthMm: RollWidth;
  hasCutter: boolean;
}

export interface PairedPrinterList {
  devices: { address: string; name: string }[];
  /** Why the list is empty: "off", "permission", "unsupported", or anything else when nothing is paired. */
  reason?: string;
}

interface PrinterPlugin {
  listPaired(): Promise<PairedPrinterList>;
  connect(printer: { address: string }): Promise<unknown>;
  write(content: { data: string }): Promise<unknown>;
  disconnect(): Promise<unknown>;
}

const STORE_KEY = 'sarvoBtPrinter';

const isChoice = (value: unknown): value is Partial<BluetoothPrinterChoice> & { address: string } =>
  typeof value === 'object' && value !== null && !!(value as BluetoothPrinterChoice).address;

const plugin = (): PrinterPlugin => phoneShell()?.Plugins?.['BluetoothPrinter'] as PrinterPlugin;

/** The receipt printer of a phone. */
@Injectable({ providedIn: 'root' })
export class BluetoothPrinterService {
  get supported(): boolean {
    return platformKind() === 'android';
  }

  get configured(): boolean {
    return this.supported && this.getStored() !== null;
  }

  getStored(): BluetoothPrinterChoice | null {
    const stored = localStore.read(STORE_KEY, isChoice);
    if (!stored) return null;
    return {
      address: stored.address,
      name: stored.name ?? stored.address,
      widthMm: rollOf(stored.widthMm).widthMm,
      hasCutter: stored.hasCutter !== false,
    };
  }

  store(choice: BluetoothPrinterChoice): void {
    localStore.write(STORE_KEY, choice);
  }

  forget(): void {
    localStore.remove(STORE_KEY);
  }

  async listPaired(): Promise<PairedPrinterList> {
    try {
      if (this.supported) return await plugin().listPaired();
    } catch (error) {
      console.warn('The paired printers could not be read', error);
    }
    return { devices: [], reason: 'unsupported' };
  }

  /** Prints a document as a picture, as wide as the printer's roll. False when it doesn't reach the printer. */
  async printHtml(markup: string): Promise<boolean> {
    const printer = this.supported && this.getStored();
    if (!printer) return false;
    try {
      const { dots } = rollOf(printer.widthMm);
      const picture = await drawDocument(markup, dots);
      await send(printer.address, rasterToEscPos(picture, dots, { cut: printer.hasCutter }));
      return true;
    } catch (error) {
      console.warn('The Bluetooth printer did not print', error);
      return false;
    }
  }
}

async function send(address: string, bytes: Uint8Array): Promise<void> {
  try {
    await plugin().connect({ address });
    await plugin().write({ data: bytesToBase64(bytes) });
  } finally {
    await plugin()
      .disconnect()
      .catch(() => {});
  }
}

/** In slices, since a call takes only so many arguments. */
function bytesToBase64(bytes: Uint8Array): string {
  let text = '';
  for (let from = 0; from < bytes.length; from += 32_768) {
    text += String.fromCharCode(...bytes.subarray(from, from + 32_768));
  }
  return btoa(text);
}
