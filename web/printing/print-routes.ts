import { Injectable, inject } from '@angular/core';
import { type PageSize } from '../../domain/documents/page-styles.ts';
import { type PrintableWidth } from '../../domain/papers.ts';
import { platformKind } from '../core/environment/environment.ts';
import { hostBridge } from '../core/environment/host-bridge.ts';
import { injectTexts } from '../core/i18n/translation-service.ts';
import { NotificationService } from '../core/notifications/notification-service.ts';
import { BluetoothPrinterService } from '../devices/shared/bluetooth-printer-service.ts';
import { type Paper, isPage } from './layout.ts';
import { PrintWindow } from './print-window.ts';
import { KitchenPrinterSettingsService } from './shared/kitchen-printer-settings-service.ts';
import { printingTexts } from './texts.ts';

/**
 * How a finished document reaches paper. Each way answers whether it went to a printer, a preview or a print dialog,
 * which is the last resort of all.
 */
@Injectable({ providedIn: 'root' })
export class PrintRoutes {
  private readonly bluetooth = inject(BluetoothPrinterService);
  private readonly kitchenPrinter = inject(KitchenPrinterSettingsService);
  private readonly notifications = inject(NotificationService);
  private readonly printWindow = inject(PrintWindow);
  private readonly t = injectTexts(printingTexts);

  async printRoll(markup: string, width: PrintableWidth, withoutPreview: boolean): Promise<boolean> {
    if (platformKind() === 'android') {
      return (await this.bluetooth.printHtml(markup)) || this.printWithDialog(markup, width);
    }
    return withoutPreview ? this.printSilently(markup, width) : this.previewRoll(markup, width);
  }

  async previewRoll(markup: string, width: PrintableWidth): Promise<boolean> {
    const isShown = await attempt('printPreview', () =>
      hostBridge()?.printPreview?.(markup, {
        thermalWidthMm: width,
        deviceName: this.kitchenPrinter.get().deviceName || undefined,
        labels: { print: this.t('print'), close: this.t('close') },
      }),
    );
    return isShown || this.printWithDialog(markup, width);
  }

  /** On the kitchen printer, else on the system's default printer. */
  async printSilently(markup: string, paper: Paper): Promise<boolean> {
    const width = isPage(paper) ? undefined : paper;
    const { deviceName } = this.kitchenPrinter.get();
    const printOn = (device?: string) =>
      attempt('printSilent', () => hostBridge()?.printSilent?.(markup, device, width));
    if ((deviceName && (await printOn(deviceName))) || (await printOn())) return true;
    if (hostBridge()?.printSilent) this.notifications.showToast(this.t('kitchenPrinterFailedFallback'));
    return this.printWithDialog(markup, paper);
  }

  /** In a window of the host, beside which the till goes on; elsewhere in a browser window that prints itself. */
  async printWithDialog(markup: string, paper: Paper): Promise<boolean> {
    return (
      (await attempt('printWithDialog', () => hostBridge()?.printWithDialog?.(markup))) ??
      this.printWindow.print(markup, paper)
    );
  }

  /** A preview that couldn't be shown, or a dialog that was cancelled, is an answer: nothing else follows. */
  async printPage(markup: string, size: PageSize, withoutPreview: boolean): Promise<boolean> {
    const preview = () => hostBridge()?.printPreview?.(markup, { pageSize: size });
    const isShown = withoutPreview ? undefined : await attempt('printPreview', preview);
    return isShown ?? this.printWithDialog(markup, size);
  }

  async savePdf(markup: string, size: PageSize): Promise<boolean> {
    return (
      (await attempt('saveAsPdf', () => hostBridge()?.saveAsPdf?.(markup, size))) ??
      this.printWindow.print(markup, size)
    );
  }
}

/** The host's answer; none when it lacks the operation or can't be reached. */
async function attempt(name: string, call: () => Promise<boolean> | undefined): Promise<boolean | undefined> {
  try {
    return await call();
  } catch (error) {
    console.warn(`The host's ${name} failed`, error);
    return undefined;
  }
}
