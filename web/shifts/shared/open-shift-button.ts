import { Component, inject, signal } from '@angular/core';
import { platformKind } from '../../core/environment/environment.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { ShiftDialog } from '../shift-dialog.ts';
import { shiftTexts } from '../texts.ts';
import { ShiftService } from './shift-service.ts';

/** For screens that need an open shift. There is none on the phone: its shift is opened at the shop's computer. */
@Component({
  selector: 'app-open-shift-button',
  imports: [ShiftDialog],
  template: `
    @if (!isPhone && !shifts.activeShift) {
      <button type="button" class="button primary" (click)="isOpen.set(true)">{{ t('openShift') }}</button>
    }
    @if (isOpen()) {
      <app-shift-modal mode="open" (closed)="isOpen.set(false)" />
    }
  `,
})
export class OpenShiftButton {
  protected readonly shifts = inject(ShiftService);
  protected readonly t = injectTexts(shiftTexts);
  protected readonly isPhone = platformKind() === 'android';
  protected readonly isOpen = signal(false);
}
