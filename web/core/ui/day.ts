import { Pipe, type PipeTransform } from '@angular/core';
import { dayText } from '../../../domain/day-text.ts';

export { dayText };

/** `{{ sale.date | day }}`, `{{ sale.date | day: 'dayTime' }}`, in an element with the class `num`. */
@Pipe({ name: 'day' })
export class DayPipe implements PipeTransform {
  /** Lines break between day and time, never within the time. */
  readonly transform = (...[moment, part]: Parameters<typeof dayText>): string =>
    dayText(moment, part).replace(/ (?=[AP]M$)/, '\u00a0');
}
