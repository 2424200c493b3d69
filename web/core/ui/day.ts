import { Pipe, type PipeTransform } from '@angular/core';
import { dayText } from '../../../domain/day-text.ts';

export { dayText };

/** `{{ sale.date | day }}`, `{{ sale.date | day: 'dayTime' }}`, in an element with the class `num`. */
@Pipe({ name: 'day' })
export class DayPipe implements PipeTransform {
  readonly transform = dayText;
}
