import { Directive, inject } from '@angular/core';
import { OverlayStack } from '../../core/overlay/overlay-stack.ts';
import { BarcodeScannerService } from '../../devices/shared/barcode-scanner-service.ts';

/** No name or note ends like this when it is typed by hand. */
const LONG_NUMBER = /^\d{6,}$/;

/** Around a text field of a sale, which may have the focus when goods are scanned: they are sold, and it loses their code. */
@Directive({ selector: '[sellsScans]', host: { '(keydown.enter)': 'check($event)' } })
export class ScanSeller {
  private readonly scanner = inject(BarcodeScannerService);
  private readonly stack = inject(OverlayStack);

  protected check(event: Event): void {
    const field = event.target as HTMLInputElement | HTMLTextAreaElement;
    const code = this.scanner.codeBehind(field.value);
    if (!code || !LONG_NUMBER.test(code) || !this.scanner.isKnownCode(code)) return;
    event.preventDefault();
    field.value = field.value.slice(0, -code.length);
    field.dispatchEvent(new Event('input', { bubbles: true }));
    this.stack.leaveMenus(field);
    // Further scans are no search either. In a note, somebody may go on writing.
    if (field instanceof HTMLInputElement) field.blur();
    this.stack.scan(code);
  }
}
