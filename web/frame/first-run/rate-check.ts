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

  /** `isInUse` says, once the answers are there, whether somebody works. Returns false if the question has to wait. */
  async check(session: AbortSignal, isInUse: () => boolean): Promise<boolean> {
    const { currency } = this;
    if (!currency.isMultiCurrencyEnabled()) return true;
    await currency.refreshSharedRate();
    if (session.aborted) return true;
    if (!this.permissions.isAdmin()) {
      // Amounts in another currency would be wrong without a rate.
      if (!currency.isRateKnown()) currency.setMode(currency.getBaseCurrency());
      return true;
    }
    const serverSource = currency.getServerRateSource();
    const kind = decideRatePrompt({
      rateEverSet: currency.isRateEverSet(),
      serverSource,
      serverRate: currency.getServerRateValue(),
      rateSetToday: currency.isRateSetToday(),
      snoozed: currency.isRateReminderSnoozed(),
    });
    // As long as the backend doesn't answer, a new device can't know whether the shop has a rate already.
    const isUnknown = kind === 'FIRST_TIME' && !serverSource;
    const mayAsk = kind === 'NONE' || !(isUnknown || isInUse());
    if (mayAsk) this.prompt.set(kind === 'NONE' ? null : kind);
    return mayAsk;
  }
}
