import { Component, inject, input, output } from '@angular/core';
import { injectTexts } from '../i18n/translation-service.ts';
import { AuthService } from '../session/auth-service.ts';
import { Dialog } from './dialog.ts';
import { Icon } from './icon.ts';

/**
 * Present in a view all the time; shown while there is a message. The owner clears the message on `closed`. When the
 * session has ended, it stays behind: it would take the keys from the sign-in dialog.
 */
@Component({
  selector: 'app-error-modal',
  imports: [Dialog, Icon],
  template: `
    @if (message() && !auth.isExpired()) {
      <app-dialog size="small" [heading]="t('error')" [backdropCloses]="true" (closed)="closed.emit()">
        <div class="row" role="alert">
          <svg icon="circleAlert"></svg>
          <p>{{ message() }}</p>
        </div>
        <footer>
          <button type="button" class="button primary" (click)="closed.emit()">{{ t('close') }}</button>
        </footer>
      </app-dialog>
    }
  `,
  styles: `
    .row {
      align-items: start;
    }
    svg {
      inline-size: 1.5rem;
      block-size: 1.5rem;
      color: var(--danger);
    }
    p {
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
})
export class ErrorDialog {
  readonly message = input<string | null>();
  readonly closed = output();
  protected readonly auth = inject(AuthService);
  protected readonly t = injectTexts();
}
