import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, firstValueFrom, of } from 'rxjs';
import { type PriceList } from '../../../domain/records/price-list.ts';
import { type LookupProduct } from '../../../domain/records/product.ts';
import { PriceListService } from '../../api/price-list-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Confirm } from '../../core/ui/confirm.ts';
import { EmptyState } from '../../core/ui/empty-state.ts';
import { Icon } from '../../core/ui/icon.ts';
import { ListView } from '../../core/ui/list-view.ts';
import { PageHead } from '../../core/ui/page-head.ts';
import { ServerList } from '../../core/ui/server-list.ts';
import { KnownProducts } from '../shared/known-products.ts';
import { PriceListNamePipe } from '../shared/price-list-name.ts';
import { PriceListDialog } from './price-list-dialog.ts';
import { PricesDialog } from './prices-dialog.ts';
import { priceListTexts } from './texts.ts';

@Component({
  selector: 'app-price-lists',
  imports: [EmptyState, Icon, ListView, PageHead, PriceListDialog, PriceListNamePipe, PricesDialog],
  providers: [PriceListNamePipe],
  templateUrl: './price-lists-screen.html',
})
export class PriceListsScreen {
  private readonly service = inject(PriceListService);
  private readonly confirm = inject(Confirm);
  private readonly listName = inject(PriceListNamePipe);

  protected readonly t = injectTexts(priceListTexts);
  protected readonly list = new ServerList({
    query: {},
    load: () => this.service.getAll(),
    explain: () => this.t('loadPriceListsFailed'),
  });
  protected readonly products = toSignal(
    inject(KnownProducts)
      .getAll()
      .pipe(catchError(() => of<LookupProduct[]>([]))),
  );
  protected readonly dialog = signal<'edit' | 'prices' | null>(null);
  /** The list that a dialog is about; null for a new one. */
  protected readonly chosen = signal<PriceList | null>(null);
  /** Why a list couldn't be deleted. */
  protected readonly error = signal('');

  constructor() {
    this.list.load();
  }

  protected open(dialog: 'edit' | 'prices', list: PriceList | null): void {
    this.chosen.set(list);
    this.dialog.set(dialog);
  }

  protected saved(): void {
    this.dialog.set(null);
    this.list.load();
  }

  protected async delete(list: PriceList): Promise<void> {
    this.error.set('');
    const sure = await this.confirm.ask({
      title: this.t('deletePriceList'),
      text: `${this.listName.transform(list)}\n\n${this.t('confirmDeletePriceList')}`,
      action: this.t('delete'),
      danger: true,
    });
    if (!sure) return;
    try {
      await firstValueFrom(this.service.delete(list.id), { defaultValue: undefined });
      this.list.load();
    } catch (error) {
      this.error.set(errorText(error, this.t('deletePriceListFailed')));
    }
  }
}
