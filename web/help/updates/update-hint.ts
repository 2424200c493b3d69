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

/** Says what the update waits for: a strip where there is room for one, else a card. */
@Component({
  selector: 'app-update-hint',
  imports: [Icon],
  template: `
    @if (center.isHintVisible()) {
      <section>
        <strong>{{ t(hint()[0]) }}</strong>
        <p>{{ t(hint()[1], { version: center.incomingVersion() }) }}</p>
        <div class="buttons">
          <button class="button primary small" (click)="center.act()">{{ t(hint()[2]) }}</button>
          <button class="button quiet small" (click)="center.openWhatsNew()">
            {{ t('updateHintDetails') }}
          </button>
        </div>
        <button
          class="button quiet small icon close"
          [title]="t('close')"
          [attr.aria-label]="t('close')"
          (click)="center.dismissHint()"
        >
          <svg icon="x"></svg>
        </button>
      </section>
    }
  `,
  styles: `
    :host {
      display: block;
      container-type: inline-size;
      font-size: var(--text-sm);
    }

    section {
      display: grid;
      grid-template: 'title buttons close' 'text buttons close' / 1fr auto auto;
      align-items: center;
      column-gap: var(--space-4);
      padding: var(--space-2) var(--space-4);
      border-block-end: 1px solid var(--border-color);
      background: #fff;
    }

    strong {
      grid-area: title;
    }

    p {
      grid-area: text;
    }

    .buttons {
      grid-area: buttons;
    }

    .close {
      grid-area: close;
    }

    @container (width <= 700px) {
      section {
        grid-template: 'title close' 'text text' 'buttons buttons' / 1fr auto;
      }

      .buttons {
        margin-block-start: var(--space-2);
      }
    }

    /* A card. */
    @container (width <= 240px) {
      section {
        padding: var(--space-2) var(--space-3) var(--space-3);
        border: 1px solid var(--border-color);
        border-radius: var(--radius-lg);
      }

      .buttons {
        gap: 0;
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
