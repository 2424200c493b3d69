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

  /** `mayAsk` says, once the answers are there, whether the daily question can come up now. */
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
    const kind = decideRatePrompt({
      rateEverSet: currency.isRateEverSet(),
      serverSource: currency.getServerRateSource(),
      serverRate: currency.getServerRateValue(),
      rateSetToday: currency.isRateSetToday(),
      snoozed: currency.isRateReminderSnoozed(),
    });
    // Only a shop that has a rate can wait for the question.
    if (kind !== 'DAILY' || mayAsk()) this.prompt.set(kind === 'NONE' ? null : kind);
  }
}
