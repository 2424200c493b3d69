import { type Sale, type SalePaymentStatus } from '../../../domain/records/sale.ts';
import { type PageResult } from '../../core/http/page-result.ts';
import { type Period } from '../../core/ui/period.ts';
import { type ServerList } from '../../core/ui/server-list.ts';

/** Which sales are shown, and in what order. */
export interface SalesQuery {
  period: Period;
  search: string;
  client: { id: number; name: string } | null;
  paymentStatus: SalePaymentStatus | '';
  sortBy: 'date' | 'amount';
  sortOrder: 'asc' | 'desc';
  page: number;
}

export type SaleList = ServerList<SalesQuery, PageResult<Sale>>;

export const allSales: SalesQuery = {
  search: '',
  period: 'allDates',
  client: null,
  paymentStatus: '',
  sortBy: 'date',
  sortOrder: 'desc',
  page: 0,
};
