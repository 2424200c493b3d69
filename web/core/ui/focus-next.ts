import { Directive, ElementRef, inject } from '@angular/core';

const FIELDS =
  'input:enabled:not([type=hidden], [type=submit], [type=button]), select:enabled, textarea:enabled';

/** On a form: Enter goes to the next field. On the last one it does what it always does. */
@Directive({ selector: 'form[appFocusNext]', host: { '(keydown.enter)': 'onEnter($event)' } })
export class FocusNextDirective {
  private readonly form = inject<ElementRef<HTMLFormElement>>(ElementRef).nativeElement;

  protected onEnter(event: Event): void {
    const field = event.target as HTMLElement;
    if (event.defaultPrevented || !field.matches('input, select')) return;
    const fields = [...this.form.querySelectorAll<HTMLInputElement>(FIELDS)];
    const next = fields
      .slice(fields.indexOf(field as HTMLInputElement) + 1)
      .find(each => each.checkVisibility());
    if (next || field.matches('select')) event.preventDefault();
    next?.focus();
    next?.select?.();
  }
}
