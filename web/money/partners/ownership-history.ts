import { Component, type OnInit, inject, input, model, signal } from '@angular/core';
import type { OwnershipPeriod, Shareholder } from '../../../domain/records/shareholders.ts';
import { ShareholderService } from '../../api/shareholder-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { latest } from '../../core/ui/latest.ts';
import { Spinner } from '../../core/ui/spinner.ts';
import { partnerTexts } from './texts.ts';

/** What a partner owned, and when. */
@Component({
  selector: 'app-ownership-history',
  imports: [DayPipe, Spinner],
  template: `
    <details #card [open]="isOpen()" (toggle)="isOpen.set(card.open)">
      <summary>{{ t('shareholderOwnershipHistory') }}</summary>
      @if (error()) {
        <p class="banner danger" role="alert">{{ error() }}</p>
      } @else if (periods(); as periods) {
        <div class="table-box">
          <table class="table plain">
            <thead>
              <tr>
                <th>{{ t('shareholderOwnershipPercentage') }}</th>
                <th>{{ t('validFrom') }}</th>
                <th>{{ t('validTo') }}</th>
                <th>{{ t('status') }}</th>
              </tr>
            </thead>
            <tbody>
              @for (period of periods; track $index) {
                <tr>
                  <td>
                    <span class="num">{{ period.ownershipPercentage }}%</span>
                  </td>
                  <td>
                    <span class="num">{{ period.validFrom | day }}</span>
                  </td>
                  <td>
                    <span class="num">{{ (period.validTo | day) || '—' }}</span>
                  </td>
                  <td>
                    <span class="badge" [class.accent]="!period.validTo">
                      {{ t(period.validTo ? 'historical' : 'current') }}
                    </span>
                  </td>
                </tr>
              } @empty {
                <tr>
                  <td colspan="4" class="muted">{{ t('shareholderNoOwnershipHistory') }}</td>
                </tr>
              }
            </tbody>
          </table>
        </div>
      } @else {
        <app-spinner />
      }
    </details>
  `,
  styles: `
    summary {
      inline-size: fit-content;
      min-block-size: var(--control-small);
      align-content: center;
      color: var(--accent);
      cursor: pointer;
    }
  `,
})
export class OwnershipHistory implements OnInit {
  readonly partner = input.required<Shareholder>();
  readonly isOpen = model(false);

  private readonly service = inject(ShareholderService);
  private readonly newest = latest();
  protected readonly t = injectTexts(partnerTexts);
  protected readonly periods = signal<readonly OwnershipPeriod[] | null>(null);
  protected readonly error = signal('');

  ngOnInit(): void {
    this.load();
  }

  load(): void {
    this.error.set('');
    this.newest(this.service.getOwnershipHistory(this.partner().id)).subscribe({
      next: periods => this.periods.set(periods),
      error: () => this.error.set(this.t('errorLoadingData')),
    });
  }
}
