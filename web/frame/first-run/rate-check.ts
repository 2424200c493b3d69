import { Injectable, inject, signal } from '@angular/core';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { type RatePromptKind, decideRatePrompt } from './rate-prompt-rules.ts';

/** Sees after each sign-in whether today's exchange rate has to be confirmed. */
@Injectable({ providedIn: 'root' })
export class RateCheck {
  private readonly currency = inject(CurrencyService);
  private readonly permissions = inject(PermissionsService);

  /** Why the rate is asked for; null while it isn't. */
  readonly prompt = signal<Exclude<RatePromptKind, 'NONE'> | null>(null);

  /** `mayAsk` says, once the answers are there, whether a question that can wait may come up now. */
  async check(session: AbortSignal, mayAsk: () => boolean): Promise<void> {
    const { currency } = this;
    if (!currency.isMultiCurrencyEnabled()) return;
    await currency.refreshSharedRate();
    if (session.aborted) return;
    if (!this.permissions.isAdmin()) {
      // Amounts in another currency would be wrong without a rate.
      if (!currency.isRateKnown()) currency.setMode(currency.getBaseCurrency());
      return;
    }
    const serverSource = currency.getServerRateSource();
    const kind = decideRatePrompt({
      rateEverSet: currency.isRateEverSet(),
      serverSource,
      serverRate: currency.getServerRateValue(),
      rateSetToday: currency.isRateSetToday(),
      snoozed: currency.isRateReminderSnoozed(),
    });
    // Only a shop without a rate can't wait for the question. As long as the backend doesn't answer, it may have one.
    const canWait = kind === 'DAILY' || (kind === 'FIRST_TIME' && !serverSource);
    if (!canWait || mayAsk()) this.prompt.set(kind === 'NONE' ? null : kind);
  }
}
