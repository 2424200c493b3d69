import { Injectable, inject, signal } from '@angular/core';
import { type Sale } from '../../../domain/records/sale.ts';
import { AppointmentService, type VisitHandOff } from '../../api/appointment-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { NotificationService } from '../../core/notifications/notification-service.ts';
import { LiveCart } from '../selling/live-cart.ts';
import { LiveShelves } from '../selling/live-shelves.ts';
import { isQueued } from '../selling/sale-sender.ts';
import { QuickCart } from './quick-cart.ts';
import { touchTexts } from './texts.ts';

/** The appointment that the cart is for, when it came from the appointments page. */
@Injectable()
export class Visit {
  private readonly appointments = inject(AppointmentService);
  private readonly live = inject(LiveCart);
  private readonly shelves = inject(LiveShelves);
  private readonly cart = inject(QuickCart);
  private readonly notifications = inject(NotificationService);
  private readonly t = injectTexts(touchTexts);

  readonly current = signal<VisitHandOff | null>(null);

  /** Fills an empty cart with the services of the visit that waits. */
  take(): void {
    const visit = this.appointments.peekVisit();
    if (!visit || this.current() || this.live.soldCount()) return;
    this.current.set(visit);
    for (const id of visit.serviceIds) {
      const product = this.shelves.shelves().catalogue.get(id);
      if (product) this.cart.pick({ product, packaging: product.packagings[0] });
    }
    if (visit.workerId) this.live.change(cart => ({ ...cart, workerId: visit.workerId }));
  }

  forget(): void {
    this.appointments.clearVisit();
    this.current.set(null);
  }

  /** A sale closes its appointment; one that waits to be sent will do that later. */
  async close(sale: Sale): Promise<void> {
    const visit = this.current();
    if (!visit) return;
    this.forget();
    if (!isQueued(sale)) return;
    const isClosed = await this.appointments.closePaid(visit.appointmentId, null);
    if (!isClosed) this.notifications.showToast(this.t('apVisitNotClosed'), 'critical');
  }
}
