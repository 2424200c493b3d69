import { Component, inject } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { Tabs } from '../../core/ui/tabs.ts';
import { LiveShelves } from '../both-tills/live-shelves.ts';
import { type CartTab, OpenCarts } from './open-carts.ts';
import { tillTexts } from './texts.ts';

/** The open carts, one for each customer who waits. */
@Component({
  selector: 'app-cart-tabs',
  imports: [Icon, Tabs],
  template: `
    <div class="bar">
      <div class="list" appTabs>
        @for (tab of carts.tabs(); track tab.id) {
          <span class="tab" [class.live]="tab.isLive">
            <button
              type="button"
              [attr.aria-current]="tab.isLive || null"
              [title]="titleOf(tab)"
              [disabled]="!tab.isLive && !shelves.isLoaded()"
              (click)="carts.switchTo(tab.id)"
            >
              <span class="truncate">{{ tab.label }}</span>
              @if (tab.itemCount) {
                <span class="count num">{{ tab.itemCount }}</span>
              }
            </button>
            @if (!tab.isLive) {
              <button
                type="button"
                class="discard"
                [title]="t('discardHeldSale')"
                [attr.aria-label]="t('discardHeldSale')"
                (click)="carts.discard(tab.id)"
              >
                <svg icon="x"></svg>
              </button>
            }
          </span>
        }
        <button
          type="button"
          class="button quiet"
          [disabled]="!carts.canOpenAnother()"
          [title]="carts.canOpenAnother() ? t('holdSaleAndStartNew') + ' (F7)' : t('maxOpenSalesReached')"
          (click)="carts.holdAndStartNew()"
        >
          <svg icon="plus"></svg><span>{{ t('newSaleTab') }}</span> <kbd>F7</kbd>
        </button>
      </div>
      <ng-content />
    </div>
    @if (carts.notice(); as notice) {
      <p class="banner info">
        <span>{{ notice }}</span>
        <button
          type="button"
          class="button quiet small icon"
          [attr.aria-label]="t('close')"
          (click)="carts.dismissNotice()"
        >
          <svg icon="x"></svg>
        </button>
      </p>
    }
  `,
  styleUrl: './cart-tabs.css',
})
export class CartTabs {
  protected readonly carts = inject(OpenCarts);
  protected readonly shelves = inject(LiveShelves);
  protected readonly t = injectTexts(tillTexts);

  protected titleOf({ label, slot, isLive }: CartTab): string {
    return isLive ? label : `${this.t('resumeHeldSale')}: ${label} (Ctrl+${slot})`;
  }
}
