import { Injectable, inject } from '@angular/core';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { Hall } from './hall.ts';
import { type TableSeat, itemCount, minutesSince, reservationLate, reservationTime } from './seats.ts';
import { chairCountLabel } from './table-drawing.ts';
import { tableTexts } from './texts.ts';

/** What cards and plan say of a table. */
@Injectable()
export class SeatFacts {
  private readonly hall = inject(Hall);
  private readonly currency = inject(CurrencyService);
  private readonly translation = inject(TranslationService);
  private readonly t = injectTexts(tableTexts);

  total({ order }: TableSeat): string {
    return this.currency.format(order?.totalAmount ?? 0);
  }

  age({ order }: TableSeat): string {
    return `${minutesSince(order?.openedAt, this.hall.now()) ?? 0} ${this.t('tablesMinutes')}`;
  }

  items({ order }: TableSeat): string {
    return this.t('countedItems', { n: order ? itemCount(order) : 0 });
  }

  chairs({ seats }: TableSeat): string {
    return chairCountLabel(seats, this.translation.language());
  }

  time({ reservation }: TableSeat): string {
    return reservationTime(reservation, this.hall.now());
  }

  late({ reservation }: TableSeat): string {
    const minutes = reservationLate(reservation, this.hall.now());
    return minutes ? `${this.t('tablesLate')} ${minutes} ${this.t('tablesMinutes')}` : '';
  }
}
