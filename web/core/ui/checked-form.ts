import {
  ApplicationRef,
  Directive,
  ElementRef,
  Injector,
  afterNextRender,
  inject,
  output,
} from '@angular/core';

interface CheckedField {
  hasProblem(): boolean;
  /** Whether what is wrong with it is told. */
  tell?(isTold: boolean): void;
}

/**
 * A form that comes to `submitted` only when no field in it has a `problem`. Otherwise it tells them all and goes to the
 * first, so its button can always be pressed: `<form id="client" appCheckedForm (submitted)="save()">`.
 */
@Directive({
  selector: 'form[appCheckedForm]',
  exportAs: 'checkedForm',
  host: { novalidate: '', '(submit)': 'check($event)' },
})
export class CheckedForm {
  readonly submitted = output();

  private readonly fields = new Set<CheckedField>();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly app = inject(ApplicationRef);

  /** Call what it returns when the field goes. */
  add(field: CheckedField): () => void {
    this.fields.add(field);
    return () => this.fields.delete(field);
  }

  /** For a button that isn't the form's own. */
  check(event?: Event): void {
    event?.preventDefault();
    if (this.isRight()) this.submitted.emit();
  }

  /** What is wrong is told. */
  isRight(): boolean {
    // On a busy till, Enter comes before the fields know of the last digit.
    this.app.tick();
    const isWrong = [...this.fields].some(field => field.hasProblem());
    for (const field of this.fields) field.tell?.(isWrong);
    if (!isWrong) return true;
    afterNextRender(() => this.element.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus(), {
      injector: this.injector,
    });
    return false;
  }
}
