import { Directive, ElementRef, inject } from '@angular/core';
import { OverlayStack } from '../../core/overlay/overlay-stack.ts';
import { BarcodeScannerService } from '../../devices/shared/barcode-scanner-service.ts';
import { ClientSearch } from '../../parties/shared/client-search.ts';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** Around a text field of a sale, which may have the focus when goods are scanned: they are sold, and it loses their code. */
@Directive({ selector: '[sellsScans]', host: { '(keydown.enter)': 'check($event)' } })
export class ScanSeller {
  private readonly scanner = inject(BarcodeScannerService);
  private readonly stack = inject(OverlayStack);

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // A client's number can be scanned, too: only what is nobody's is told as an unknown code.
    inject(ClientSearch, { self: true, optional: true })?.missed.subscribe(() => {
      const field = element.querySelector('input')!;
      const code = this.scanner.numberBehind(field.value);
      if (code) this.take(field, code);
    });
  }

  protected check(event: Event): void {
    const field = event.target as Field;
    const code = this.scanner.numberBehind(field.value);
    if (!code || !this.scanner.isKnownCode(code)) return;
    event.preventDefault();
    this.take(field, code);
  }

  private take(field: Field, code: string): void {
    field.value = field.value.slice(0, -code.length);
    field.dispatchEvent(new Event('input', { bubbles: true }));
    this.stack.leaveMenus(field);
    // Further scans are no search either. In a note, somebody may go on writing.
    if (field instanceof HTMLInputElement) field.blur();
    this.stack.scan(code);
  }
}
