import { Component, DestroyRef, computed, inject, output, signal } from '@angular/core';
import { Icon } from '../../core/ui/icon.ts';
import { type Observable } from 'rxjs';
import { type ProductImportResult } from '../../../domain/records/product.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { NotificationService } from '../../core/notifications/notification-service.ts';
import { saveFile } from '../../core/ui/save-file.ts';
import { ProductService } from '../shared/product-service.ts';
import { productsTexts } from './texts.ts';

/** Menu entries for the catalogue as a workbook, out and in, and the list for label scales. */
@Component({
  selector: 'app-sheet-exchange',
  imports: [Icon],
  templateUrl: './sheet-exchange.html',
  styles: ':host { display: contents; }',
})
export class SheetExchange {
  readonly importStarted = output();
  /** Null when it failed; by then some products may be there. */
  readonly importEnded = output<ProductImportResult | null>();

  private readonly products = inject(ProductService);
  private readonly notifications = inject(NotificationService);
  private readonly config = inject(ClientConfigService);

  protected readonly t = injectTexts(productsTexts);
  protected readonly hasScale = computed(() => this.config.isFeatureEnabled('scaleBarcodes'));
  protected readonly exporting = signal<'workbook' | 'scale' | null>(null);
  /** The file that is on its way; the screen shows how long already. */
  readonly importing = signal<{ fileName: string; seconds: number } | null>(null);

  private timer?: ReturnType<typeof setInterval>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearInterval(this.timer));
  }

  protected exportWorkbook(): void {
    this.exporting.set('workbook');
    this.download(this.products.exportExcel(), 'products-export-', '.xlsx');
  }

  protected exportScaleList(): void {
    this.exporting.set('scale');
    this.download(this.products.exportScalePlu(), 'scale-plu-export-', '.csv');
  }

  private download(file: Observable<Blob>, name: string, extension: string): void {
    file.subscribe({
      next: content => {
        saveFile(content, name + new Date().toISOString().slice(0, 10) + extension);
        this.exporting.set(null);
      },
      error: error => {
        this.exporting.set(null);
        this.notifications.showToast(errorText(error, this.t('exportFailed')), 'critical');
      },
    });
  }

  protected import(chooser: HTMLInputElement): void {
    const file = chooser.files?.[0];
    // The same file can be chosen again.
    chooser.value = '';
    if (!file) return;
    this.importStarted.emit();
    this.startTimer(file.name);
    this.products.importExcel(file).subscribe({
      next: result => {
        this.stopTimer();
        this.importEnded.emit(result);
      },
      error: error => {
        this.stopTimer();
        this.importEnded.emit(null);
        this.notifications.showToast(errorText(error, this.t('importFailed')), 'critical', 10_000);
      },
    });
  }

  private startTimer(fileName: string): void {
    this.importing.set({ fileName, seconds: 0 });
    this.timer = setInterval(
      () => this.importing.update(progress => progress && { ...progress, seconds: progress.seconds + 1 }),
      1000,
    );
  }

  private stopTimer(): void {
    clearInterval(this.timer);
    this.importing.set(null);
  }
}
