import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { quotationStatusKeys } from '../../../domain/documents/quotation-texts.ts';
import {
  QUOTATION_STATUSES,
  type Quotation,
  type QuotationStatus,
} from '../../../domain/records/quotation.ts';
import { QuotationService } from '../../api/quotation-service.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Confirm } from '../../core/ui/confirm.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { EmptyState } from '../../core/ui/empty-state.ts';
import { Icon } from '../../core/ui/icon.ts';
import { latest } from '../../core/ui/latest.ts';
import { ListView } from '../../core/ui/list-view.ts';
import { PageHead } from '../../core/ui/page-head.ts';
import { Popover } from '../../core/ui/popover.ts';
import { SearchBox } from '../../core/ui/search-box.ts';
import { ServerList } from '../../core/ui/server-list.ts';
import { DocumentDialog } from '../../printing/shared/document-dialog.ts';
import { PriceOffers } from '../../printing/shared/price-offers.ts';
import { NewQuotation } from './new-quotation.ts';
import { quotationScreenTexts } from './texts.ts';

const tones: Record<QuotationStatus, string> = {
  DRAFT: '',
  SENT: 'info',
  ACCEPTED: 'accent',
  REJECTED: 'danger',
  EXPIRED: 'warning',
};

/** The shop's price offers. */
@Component({
  selector: 'app-quotations',
  imports: [DayPipe, DocumentDialog, EmptyState, Icon, ListView, NewQuotation, PageHead, Popover, SearchBox],
  templateUrl: './quotations-screen.html',
  styles: `
    small {
      display: block;
    }
    .title .num {
      white-space: nowrap;
    }
  `,
})
export class QuotationsScreen {
  private readonly service = inject(QuotationService);
  private readonly offers = inject(PriceOffers);
  private readonly confirm = inject(Confirm);
  private readonly newest = latest();
  protected readonly currency = inject(CurrencyService);
  protected readonly t = injectTexts(quotationScreenTexts);

  protected readonly statuses = QUOTATION_STATUSES;
  protected readonly statusKeys = quotationStatusKeys;
  protected readonly tones = tones;
  protected readonly view = signal<'list' | 'new'>('list');
  protected readonly error = signal('');
  protected readonly shown = signal<{ heading: string; file: Blob } | null>(null);

  protected readonly list = new ServerList({
    query: { status: null as QuotationStatus | null, search: '', page: 0 },
    load: ({ status, search, page }) =>
      this.service.getAll(page, 20, status ?? undefined, search.trim() || undefined),
    explain: () => this.t('errorLoading'),
  });

  constructor() {
    if (inject(ClientConfigService).isFeatureEnabled('quotation')) this.list.load();
    else void inject(Router).navigateByUrl('/dashboard');
  }

  protected created({ id }: Quotation): void {
    this.view.set('list');
    this.list.load();
    this.openPrint(id);
  }

  protected openPrint(id: number): void {
    this.error.set('');
    const file = firstValueFrom(this.service.getById(id)).then(async quotation => ({
      heading: `${this.t('priceOffer')} ${quotation.referenceNumber}`,
      file: await this.offers.fileOf(quotation),
    }));
    this.newest(file).subscribe({
      next: document => this.shown.set(document),
      error: () => this.error.set(this.t('errorOpening')),
    });
  }

  protected changeStatus(id: number, status: QuotationStatus): void {
    this.error.set('');
    this.service.updateStatus(id, status).subscribe({
      next: changed => this.list.update(row => (row.id === id ? changed : row)),
      error: (error: unknown) => this.error.set(errorText(error, this.t('errorStatus'))),
    });
  }

  protected async delete({ id, referenceNumber }: Quotation): Promise<void> {
    const sure = await this.confirm.ask({
      title: referenceNumber,
      text: this.t('confirmDeleteQuotation'),
      action: this.t('delete'),
      danger: true,
    });
    if (!sure) return;
    this.error.set('');
    this.service.delete(id).subscribe({
      next: () => this.list.load(),
      error: (error: unknown) => this.error.set(errorText(error, this.t('errorDeleting'))),
    });
  }
}
