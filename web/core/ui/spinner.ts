import { Component, input } from '@angular/core';
import { injectTexts } from '../i18n/translation-service.ts';

@Component({
  selector: 'app-spinner',
  template: `<span class="ring"></span> <span [class.sr-only]="!text()">{{ text() || t('loading') }}</span>`,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: var(--space-3);
      color: var(--ink-muted);
    }
    .ring {
      inline-size: 1.25em;
      block-size: 1.25em;
      border: 2px solid color-mix(in oklab, currentColor 25%, transparent);
      border-block-start-color: currentColor;
      border-radius: 50%;
      animation: turn 0.8s linear infinite;
    }
    @keyframes turn {
      to {
        transform: rotate(1turn);
      }
    }
  `,
  host: { role: 'status' },
})
export class Spinner {
  /** Shown beside the ring; without it "Loading" is only read aloud. */
  readonly text = input('');
  protected readonly t = injectTexts();
}
