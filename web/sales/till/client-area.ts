import { Component, inject, signal } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { ClientSearch } from '../../parties/shared/client-search.ts';
import { ContactDialog } from '../../parties/shared/contact-dialog.ts';
import { LiveCart } from '../both-tills/live-cart.ts';
import { ScanSeller } from '../both-tills/scan-seller.ts';
import { tillTexts } from './texts.ts';

/** The client of the sale: found, added, changed or left out. */
@Component({
  selector: 'app-client-area',
  imports: [ContactDialog, ClientSearch, Icon, ScanSeller],
  template: `
    @if (client(); as client) {
      <span class="chip">
        <svg icon="userRound"></svg>
        <strong class="clamp" [title]="client.name">{{ client.name }}</strong>
        <button
          type="button"
          class="button quiet small icon"
          [title]="t('editClient')"
          [attr.aria-label]="t('editClient')"
          (click)="dialog.set('edit')"
        >
          <svg icon="pencil"></svg>
        </button>
        <button
          type="button"
          class="button quiet small icon"
          [title]="t('remove')"
          [attr.aria-label]="t('remove')"
          (click)="live.setClient(null)"
        >
          <svg icon="x"></svg>
        </button>
      </span>
    } @else {
      <!-- Over slow Wi-Fi, a search may end when the next customer is served. It must not choose anybody then. -->
      @for (customer of [live.customer()]; track customer) {
        <app-client-search
          sellsScans
          [placeholder]="t('client') + ' — ' + t('optional')"
          (picked)="live.chooseClient($event)"
        />
      }
      <button
        type="button"
        class="button icon"
        [title]="t('newClient')"
        [attr.aria-label]="t('newClient')"
        (click)="dialog.set('add')"
      >
        <svg icon="userPlus"></svg>
      </button>
    }
    @if (dialog(); as kind) {
      <app-contact-dialog
        sellsScans
        kind="CLIENT"
        isBrief
        [contact]="kind === 'edit' ? client() : null"
        (saved)="live.setClient($event); dialog.set(null)"
        (closed)="dialog.set(null)"
      />
    }
  `,
  styleUrl: './client-area.css',
})
export class ClientArea {
  protected readonly live = inject(LiveCart);
  protected readonly t = injectTexts(tillTexts);
  protected readonly dialog = signal<'add' | 'edit' | null>(null);
  protected readonly client = () => this.live.cart().client;
}
