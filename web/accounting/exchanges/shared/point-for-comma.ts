import { Directive } from '@angular/core';

/** A comma typed into a number stands as its decimal point. */
@Directive({
  selector: 'input[appPointForComma]',
  host: { '(beforeinput)': 'replace($event)' },
})
export class PointForComma {
  protected replace(event: InputEvent): void {
    if (event.data !== ',' || event.isComposing) return;
    event.preventDefault();
    const field = event.target as HTMLInputElement;
    field.setRangeText('.', field.selectionStart!, field.selectionEnd!, 'end');
    field.dispatchEvent(new Event('input'));
  }
}
