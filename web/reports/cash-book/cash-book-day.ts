import { Injectable, inject } from '@angular/core';
import { type Observable, catchError, forkJoin, map, of } from 'rxjs';
import { type CurrencyExchange } from '../../../domain/records/currency-exchanges.ts';
import { type CashDrawerRow } from '../../../domain/records/dashboard.ts';
import { type Expense } from '../../../domain/records/expense.ts';
import { type AssetCash } from '../../../domain/records/fixed-asset.ts';
import { type CashRefund } from '../../../domain/records/party.ts';
import { type Payment } from '../../../domain/records/payment.ts';
import { type Purchase } from '../../../domain/records/purchase.ts';
import { type Sale } from '../../../domain/records/sale.ts';
import { type CashBookSettings } from '../../../domain/records/settings.ts';
import { type ShareholderTransaction } from '../../../domain/records/shareholders.ts';
import { CashRefundService } from '../../api/cash-refund-service.ts';
import { CurrencyExchangeService } from '../../api/currency-exchange-service.ts';
import { DashboardService } from '../../api/dashboard-service.ts';
import { ExpenseService } from '../../api/expense-service.ts';
import { FixedAssetService } from '../../api/fixed-asset-service.ts';
import { PaymentService } from '../../api/payment-service.ts';
import { PurchaseService } from '../../api/purchase-service.ts';
import { SaleService } from '../../api/sale-service.ts';
import { ShareholderService } from '../../api/shareholder-service.ts';
import { allPages } from '../../core/http/all-pages.ts';

/** All that moved cash on one day; null is what couldn't be read. */
export interface CashBookDay {
  date: string;
  drawer: readonly CashDrawerRow[] | null;
  sales: readonly Sale[] | null;
  purchases: readonly Purchase[] | null;
  expenses: readonly Expense[] | null;
  payments: readonly Payment[] | null;
  exchanges: readonly CurrencyExchange[] | null;
  ownersCash: readonly ShareholderTransaction[] | null;
  refunds: readonly CashRefund[] | null;
  assets: readonly AssetCash[] | null;
}

const PAGE_SIZE = 500;

@Injectable({ providedIn: 'root' })
export class CashBookDayReader {
  private readonly dashboard = inject(DashboardService);
  private readonly sales = inject(SaleService);
  private readonly purchases = inject(PurchaseService);
  private readonly expenses = inject(ExpenseService);
  private readonly payments = inject(PaymentService);
  private readonly exchanges = inject(CurrencyExchangeService);
  private readonly owners = inject(ShareholderService);
  private readonly refunds = inject(CashRefundService);
  private readonly assets = inject(FixedAssetService);

  /** However much there is of a day, all of it is read: the sums have to be right. */
  read(date: string, { openHour, businessDayStartHour }: CashBookSettings): Observable<CashBookDay> {
    const size = PAGE_SIZE;
    const days = { startDate: date, endDate: date };
    const sales = allPages(page =>
      this.sales.getSales({
        page,
        size,
        ...days,
        sortBy: 'date',
        sortOrder: 'desc',
        includeCancelReversals: true,
      }),
    );
    const purchases = allPages(page =>
      this.purchases.getAll({ page, size, startDate: date, endDate: date, includeCancelReversals: true }),
    );
    const expenses = allPages(page => this.expenses.getAll({ page, size, ...days }));
    const payments = allPages(page => this.payments.search({ from: date, to: date, page, size }));
    return forkJoin({
      date: of(date),
      drawer: orNull(this.dashboard.getCashDrawer(date, businessDayStartHour, openHour)),
      sales: orNull(sales),
      purchases: orNull(purchases),
      expenses: orNull(expenses),
      payments: orNull(payments),
      exchanges: orNull(this.exchanges.findAll(date, date).pipe(map(byEntryTime))),
      ownersCash: orNull(this.owners.getCashMovingTransactions(date, date).pipe(map(byEntryTime))),
      refunds: orNull(this.refunds.findInRange(date, date)),
      assets: orNull(this.assets.getCash(date, date)),
    });
  }
}

export const closesAfterMidnight = ({ openHour, businessDayStartHour }: CashBookSettings): boolean =>
  openHour !== null && openHour > businessDayStartHour;

const byEntryTime = <Row extends { createdAt: string }>(rows: Row[]): Row[] =>
  rows.toSorted((a, b) => a.createdAt.localeCompare(b.createdAt));

const orNull = <Answer>(answer: Observable<Answer>): Observable<Answer | null> =>
  answer.pipe(catchError(() => of(null)));
