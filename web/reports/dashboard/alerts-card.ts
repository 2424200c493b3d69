import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { Pages } from '../../core/shop/pages.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { Icon } from '../../core/ui/icon.ts';
import { type AlertPages } from './alert-pages.ts';
import { type AlertRow } from './alerts.ts';
import { dashboardTexts } from './texts.ts';

/** A list of products that need attention; it can be folded away. Its icon goes inside. */
@Component({
  selector: 'app-alerts',
  imports: [DayPipe, Icon, NgTemplateOutlet, RouterLink],
  templateUrl: './alerts-card.html',
  styleUrls: ['./card.css', './alerts-card.css'],
  host: { class: 'card' },
})
export class AlertsCard<T> {
  readonly heading = input.required<string>();
  readonly text = input.required<string>();
  readonly count = input.required<number>();
  readonly empty = input.required<string>();
  readonly pages = input.required<AlertPages<T>>();
  readonly toRow = input.required<(item: T) => AlertRow>();

  protected readonly t = injectTexts(dashboardTexts);
  protected readonly canOpenProducts =
    inject(Pages).has('/products') && inject(PermissionsService).hasPermission('PAGE_PRODUCTS');
  protected readonly rows = computed(() => this.pages().rows().map(this.toRow()));
}
