import { DecimalPipe } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, of } from 'rxjs';
import { type ConsignmentLot } from '../../../domain/records/consignment.ts';
import { ConsignmentService } from '../../api/consignment-service.ts';
import { SupplierService } from '../../api/supplier-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { NotificationService } from '../../core/notifications/notification-service.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { EmptyState } from '../../core/ui/empty-state.ts';
import { Filters } from '../../core/ui/filters.ts';
import { Icon } from '../../core/ui/icon.ts';
import { ListView } from '../../core/ui/list-view.ts';
import { PageHead } from '../../core/ui/page-head.ts';
import { RowBlock, inBlocks } from '../../core/ui/row-block.ts';
import { ServerList } from '../../core/ui/server-list.ts';
import { ConsignmentLotDetailDialog } from './lot-detail-dialog.ts';
import { ConsignmentLotDialog } from './lot-dialog.ts';
import { STATUS_BADGES, soldPercentage } from './lots.ts';
import { ConsignmentSettlementDialog } from './settlement-dialog.ts';
import { consignmentTexts } from './texts.ts';

type Opened = { dialog: 'new' } | { dialog: 'detail' | 'settlement'; lot: ConsignmentLot };

/** Goods that suppliers left with the shop, until they are settled. */
@Component({
  selector: 'app-consignment',
  imports: [
    ConsignmentLotDetailDialog,
    ConsignmentLotDialog,
    ConsignmentSettlementDialog,
    DayPipe,
    DecimalPipe,
    EmptyState,
    Filters,
    Icon,
    ListView,
    PageHead,
    RowBlock,
  ],
  templateUrl: './consignment-screen.html',
  styleUrl: './consignment-screen.css',
})
export class ConsignmentScreen {
  private readonly service = inject(ConsignmentService);
  private readonly notifications = inject(NotificationService);

  protected readonly t = injectTexts(consignmentTexts);
  protected readonly badges = STATUS_BADGES;
  protected readonly soldPercentage = soldPercentage;

  protected readonly suppliers = toSignal(
    inject(SupplierService)
      .getAll()
      .pipe(catchError(() => of([]))),
    { initialValue: [] },
  );
  protected readonly list = new ServerList({
    query: { supplierId: null as number | null, openOnly: true },
    load: ({ supplierId }) => this.service.getLots(supplierId),
    explain: () => this.t('consignmentLoadFailed'),
  });
  protected readonly shown = computed(() =>
    this.list.rows().filter(({ status }) => status === 'OPEN' || !this.list.query().openOnly),
  );
  protected readonly blocks = computed(() => inBlocks(this.shown()));
  protected readonly filters = computed(() => {
    const { supplierId, openOnly } = this.list.query();
    return Number(!!supplierId) + Number(!openOnly);
  });
  protected readonly opened = signal<Opened | null>(null);

  constructor() {
    this.list.load();
  }

  protected done(text: 'consignmentLotSavedToast' | 'consignmentSettlementFinalizedToast'): void {
    this.opened.set(null);
    this.notifications.showToast(this.t(text), 'info');
    this.list.load();
  }
}
