import { Component, inject, input, output } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { CameraScannerService } from './camera-scanner-service.ts';

/**
 * Opens the camera where the device can scan with it. Floats in the window's corner, within the thumb's reach, or with the
 * class "above" over the bar that it stands in; with "phone" only on narrow screens. With "in-field" it stands in a field,
 * on wide ones.
 */
@Component({
  selector: 'app-camera-button',
  imports: [Icon],
  template: `
    @if (isAvailable) {
      <button
        type="button"
        class="button icon"
        [title]="label() ?? ''"
        [attr.aria-label]="label() ?? t('scanWithCamera')"
        (click)="pressed.emit()"
      >
        <svg icon="camera"></svg>
      </button>
    }
  `,
  styles: `
    :host {
      position: fixed;
      inset-inline-end: 16px;
      inset-block-end: calc(20px + var(--footer-height) + env(safe-area-inset-bottom));
      z-index: 10;
    }

    button {
      --control: 56px;
      border: 0;
      border-radius: 50%;
      background: var(--accent);
      color: var(--on-accent);
      box-shadow: var(--shadow-2);
      font-size: 1.25rem;
    }

    :host(.above) {
      position: absolute;
      inset-block-end: calc(100% + 12px);
    }

    :host(.in-field) {
      position: static;
      margin-inline-end: calc(var(--space-2) * -1);

      button {
        --control: 2.75rem;
        border-radius: var(--radius-md);
        background: none;
        color: var(--accent);
        box-shadow: none;
      }
    }

    @media (width > 700px) {
      :host(.phone) {
        display: none;
      }
    }

    @media (width <= 700px) {
      :host(.in-field) {
        display: none;
      }
    }
  `,
})
export class CameraButton {
  /** What scanning does here, where that isn't plain. */
  readonly label = input<string>();
  readonly pressed = output();
  protected readonly t = injectTexts();
  protected readonly isAvailable = inject(CameraScannerService).available;
}
