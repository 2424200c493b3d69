import { Component, inject, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { errorText } from '../http/api-error.ts';
import { injectTexts } from '../i18n/translation-service.ts';
import { Dialog } from '../ui/dialog.ts';
import { ShowPassword } from '../ui/show-password.ts';
import { AuthService } from './auth-service.ts';
import { loginTexts } from './login-texts.ts';

/** Lies over the page of a user whose session is over, so that nothing typed there is lost. */
@Component({
  selector: 'app-sign-in-again',
  imports: [Dialog, ShowPassword],
  template: `
    <app-dialog size="small" [heading]="t('signIn')" [closable]="false" [busy]="busy()">
      <form class="stack" id="sign-in-again" (submit)="$event.preventDefault(); submit()">
        <p>{{ t('sessionExpired') }}</p>
        <label class="field">
          <span>{{ t('username') }}</span>
          <input name="username" autocomplete="username" readonly [value]="username" />
        </label>
        <div class="field">
          <label for="password-again">{{ t('password') }}</label>
          <div class="input with-parts">
            <input
              #secret
              id="password-again"
              type="password"
              autocomplete="current-password"
              data-focus
              [value]="password()"
              (input)="password.set(secret.value)"
            />
            <app-show-password [field]="secret" />
          </div>
        </div>
        @if (error()) {
          <p class="banner danger" role="alert">{{ error() }}</p>
        }
      </form>
      <footer>
        <button type="button" class="button" (click)="auth.logout()">{{ t('otherUser') }}</button>
        <button class="button primary" form="sign-in-again">
          {{ t('signIn') }}
        </button>
      </footer>
    </app-dialog>
  `,
})
export class SignInAgain {
  protected readonly auth = inject(AuthService);
  protected readonly t = injectTexts(loginTexts);
  protected readonly username = this.auth.currentUserValue?.username ?? '';
  protected readonly password = signal('');
  protected readonly busy = signal(false);
  protected readonly error = signal('');

  /** A right password ends this dialog. */
  protected async submit(): Promise<void> {
    if (this.busy() || !this.password()) return;
    this.busy.set(true);
    this.error.set('');
    try {
      await firstValueFrom(this.auth.login(this.username, this.password()));
    } catch (error) {
      this.error.set(errorText(error, this.t('noAnswer')));
    }
    this.busy.set(false);
  }
}
