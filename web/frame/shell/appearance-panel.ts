import { Component, DestroyRef, inject, output } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { OverlayStack } from '../../core/overlay/overlay-stack.ts';
import { Icon } from '../../core/ui/icon.ts';
import { AppearanceSettingsWidget } from '../../settings/shared/appearance-settings.ts';
import { frameTexts } from '../texts.ts';

/** Stands beside the page, so that every change of the look can be seen on it. */
@Component({
  selector: 'app-appearance-panel',
  imports: [AppearanceSettingsWidget, Icon],
  template: `
    <div class="head">
      <h2>{{ t('appearanceTitle') }}</h2>
      <button class="button quiet icon" [attr.aria-label]="t('close')" (click)="closed.emit()">
        <svg icon="x"></svg>
      </button>
    </div>
    <app-appearance-settings />
  `,
  styles: `
    :host {
      position: fixed;
      inset-block-start: calc(4rem + var(--space-3));
      inset-inline-end: var(--space-3);
      z-index: 30;
      inline-size: min(330px, 100vw - 28px);
      max-block-size: calc(100dvh - 4rem - 2 * var(--space-3));
      overflow: auto;
      padding: var(--space-3) var(--space-4) var(--space-4);
      border-radius: var(--radius-xl);
      background: #fff;
      color: var(--ink);
      box-shadow: var(--shadow-3);
    }

    .head {
      display: flex;
      align-items: center;
      justify-content: space-between;
      margin-block-end: var(--space-2);
    }
  `,
  host: { role: 'dialog', '[attr.aria-label]': "t('appearanceTitle')" },
})
export class AppearancePanel {
  readonly closed = output();
  protected readonly t = injectTexts(frameTexts);

  constructor() {
    const leave = inject(OverlayStack).add({ dismiss: () => this.closed.emit() });
    inject(DestroyRef).onDestroy(leave);
  }
}
