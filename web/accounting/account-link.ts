import { Component, inject, input } from '@angular/core';
import { injectTexts } from '../core/i18n/translation-service.ts';
import { Ledger } from './ledger.ts';
import { ledgerTexts } from './texts.ts';

/** An account's code or name, which leads to its journal. */
@Component({
  selector: 'app-account-link',
  template: `
    <button
      type="button"
      class="link"
      [title]="t('accViewLedgerFor')"
      (click)="ledger.viewAccountLedger(code())"
    >
      <ng-content />
    </button>
  `,
  styles: `
    .link {
      color: inherit;
      text-align: start;
    }
  `,
})
export class AccountLink {
  readonly code = input.required<string>();
  protected readonly ledger = inject(Ledger);
  protected readonly t = injectTexts(ledgerTexts);
}
