import { Directive, ElementRef, inject, output } from '@angular/core';
import { BarcodeScannerService } from '../devices/shared/barcode-scanner-service.ts';

/** No name ends like this when it is typed by hand. */
const isLongNumber = (code: string): boolean => /^\d{8,}$/.test(code);

/**
 * On the field of a name, which often has the focus when a product is scanned:
 * `<input (strayCode)="takeCode($event)" />` gets the code, and the field loses it.
 */
@Directive({ selector: 'input[strayCode]', host: { '(keydown.enter)': 'check($event)' } })
export class StrayCode {
  readonly strayCode = output<string>();

  private readonly scanner = inject(BarcodeScannerService);
  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  protected check(event: Event): void {
    const code = this.scanner.codeBehind(this.field.value);
    if (!code || !isLongNumber(code)) return;
    event.preventDefault();
    this.field.value = this.field.value.slice(0, -code.length).trim();
    this.field.dispatchEvent(new Event('input', { bubbles: true }));
    this.strayCode.emit(code);
  }
}
