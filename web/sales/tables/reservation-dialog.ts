import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { isoDate } from '../../../domain/business-day.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Sending } from '../../core/http/sending.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { DateField } from '../../core/ui/date-field.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { Icon } from '../../core/ui/icon.ts';
import { Hall } from './hall.ts';
import { type TableSeat } from './seats.ts';
import { TableOrderService } from './table-order-service.ts';
import { tableTexts } from './texts.ts';

/** Books a table for somebody, or shows who has booked it. */
@Component({
  selector: 'app-reservation-dialog',
  imports: [CheckedForm, DateField, Dialog, FieldProblem, Icon],
  templateUrl: './reservation-dialog.html',
  host: { class: 'touch' },
})
export class ReservationDialog {
  readonly seat = input.required<TableSeat>();
  readonly closed = output();

  protected readonly hall = inject(Hall);
  private readonly service = inject(TableOrderService);
  protected readonly t = injectTexts(tableTexts);
  protected readonly sending = new Sending();

  private readonly booking = computed(() => this.seat().reservation);
  protected readonly name = linkedSignal(() => this.booking()?.name ?? '');
  protected readonly phone = linkedSignal(() => this.booking()?.phone ?? '');
  protected readonly note = linkedSignal(() => this.booking()?.note ?? '');
  /** Most guests come on the day they call. */
  protected readonly day = linkedSignal(() => this.booking()?.time?.slice(0, 10) ?? isoDate(new Date()));
  protected readonly time = linkedSignal(() => this.booking()?.time?.slice(11, 16) ?? '');

  /** Another day means nothing without its hour. */
  protected readonly isTimeMissing = computed(
    () => !this.time() && !!this.day() && this.day() !== isoDate(new Date()),
  );

  protected save(): void {
    const reservation = {
      name: this.name().trim(),
      phone: this.phone().trim() || null,
      time: this.time() ? `${this.day() || isoDate(new Date())}T${this.time()}:00` : null,
      note: this.note().trim() || null,
    };
    this.sending.send(
      this.service.reserve(this.seat().label, reservation),
      table => {
        this.hall.replace(table);
        this.closed.emit();
      },
      error => errorText(error, this.t('tablesSaveFailed')),
    );
  }
}
