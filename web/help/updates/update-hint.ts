import { Component, computed, inject } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { updateTexts } from './texts.ts';
import { UpdateCenter } from './update-center.ts';

const hints = {
  ready: ['updateHintReadyTitle', 'updateHintReadyBody', 'updateInstallNow'],
  opened: ['updateAndroidOpenedTitle', 'updateAndroidOpenedBody', 'updateAndroidDownloadAgain'],
  available: ['updateHintTitle', 'updateHintBody', 'updateDownloadNow'],
} as const;

/** Says what the update waits for, below its badge. */
@Component({
  selector: 'app-update-hint',
  imports: [Icon],
  template: `
    <header>
      <strong>{{ t(hint()[0]) }}</strong>
      <button
        class="button quiet small icon"
        [title]="t('close')"
        [attr.aria-label]="t('close')"
        (click)="center.dismissHint()"
      >
        <svg icon="x"></svg>
      </button>
    </header>
    <p>{{ t(hint()[1], { version: center.incomingVersion() }) }}</p>
    <div class="buttons">
      <button class="button primary small" (click)="center.act()">{{ t(hint()[2]) }}</button>
      <button class="button quiet small" (click)="center.openWhatsNew()">{{ t('updateHintDetails') }}</button>
    </div>
  `,
  styles: `
    :host {
      /* Over the sidebar, where it leaves the till's scan field free. */
      position: fixed;
      inset-block-start: calc(var(--top-bar) + var(--space-2));
      inset-inline-start: var(--space-3);
      display: grid;
      gap: var(--space-2);
      inline-size: 20rem;
      padding: var(--space-3) var(--space-4) var(--space-4);
      border: 1px solid var(--border-color);
      border-radius: var(--radius-lg);
      background: #fff;
      box-shadow: var(--shadow-overlay);
      color: var(--ink);
      font-size: var(--text-sm);
    }

    header {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }

    @media (width <= 900px) {
      :host {
        inset-inline-end: var(--space-3);
        inline-size: auto;
        max-inline-size: 24rem;
      }
    }
  `,
  host: { role: 'status' },
})
export class UpdateHint {
  protected readonly center = inject(UpdateCenter);
  protected readonly t = injectTexts(updateTexts);
  protected readonly hint = computed(() => {
    if (this.center.badge().kind === 'readyToInstall') return hints.ready;
    return this.center.isOpenedInBrowser() ? hints.opened : hints.available;
  });
}
