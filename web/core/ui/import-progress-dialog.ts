import { Component, computed, input } from '@angular/core';
import { twoDigits } from '../../../domain/digits.ts';
import { injectTexts } from '../i18n/translation-service.ts';
import { Dialog } from './dialog.ts';
import { Spinner } from './spinner.ts';
import { uiTexts } from './texts.ts';

/** Blocks the whole window while a file is taken in; its owner removes it. */
@Component({
  selector: 'app-import-progress-overlay',
  imports: [Dialog, Spinner],
  template: `
    <app-dialog size="small" [heading]="title()" [closable]="false">
      @if (fileName()) {
        <p class="truncate">
          <bdi>{{ fileName() }}</bdi>
        </p>
      }
      <p class="row">
        <app-spinner />
        {{ t('importOverlayElapsed') }}
        <strong class="num">{{ elapsed() }}</strong>
      </p>
      <p class="muted small">{{ t('importOverlayDontClose') }}</p>
    </app-dialog>
  `,
})
export class ImportProgressDialog {
  readonly title = input.required<string>();
  readonly fileName = input<string | null>();
  readonly elapsedSeconds = input(0);

  protected readonly t = injectTexts(uiTexts);
  protected readonly elapsed = computed(() => {
    const seconds = this.elapsedSeconds() > 0 ? Math.floor(this.elapsedSeconds()) : 0;
    return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;
  });
}
