import { createDocumentRenderer } from '../browser/document-renderer.ts';
import { appendHostLog } from './host-log.ts';
import { createPrinting } from './printing/printing.ts';
import { type AppWindow, type BridgeObject, LISTEN } from './runtime/app-window.ts';
import type { Browser } from './runtime/browser.ts';

interface DevicesOptions {
  browser: Browser;
  program: string;
  profile: string;
  /** The window of the screens at the moment of the call. */
  mainWindow: () => AppWindow | undefined;
  dataDir: string;
  log?: (line: string) => void;
}

export type Devices = Awaited<ReturnType<typeof openDevices>>;

/** The printers and the scale of this computer, as operations for the screens. */
export async function openDevices(options: DevicesOptions) {
  const { browser, program, profile, mainWindow, dataDir, log = appendHostLog } = options;
  const renderer = createDocumentRenderer(program, `${profile}-documents`);
  return {
    printing: createPrinting({ browser, renderer, mainWindow, dataDir, log }),
    scale: await openScale(mainWindow),
    close: renderer.close,
  };
}

async function openScale(mainWindow: () => AppWindow | undefined): Promise<BridgeObject> {
  try {
    const { createScaleReader } = await import('./scale/scale-reader.ts');
    const reader = createScaleReader({
      onReading: reading => mainWindow()?.push('sarvo.onScaleWeight', reading),
      onError: () => mainWindow()?.push('sarvo.onScaleError'),
    });
    return { ...reader, onScaleWeight: LISTEN, onScaleError: LISTEN };
  } catch (error) {
    console.error('Serial scale support unavailable:', error);
    return {};
  }
}
