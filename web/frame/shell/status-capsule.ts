import { Component, computed, inject } from '@angular/core';
import { ConnectionStatusService } from '../../core/connection/connection-status-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { frameTexts } from '../texts.ts';

/** Whether the shop's backend answers, and how many sales wait for it. */
@Component({
  selector: 'app-status-capsule',
  template: `
    <span class="light"></span>
    <span class="word">{{ word() }}</span>
    @if (pending()) {
      <span class="count num">{{ pending() }}</span>
    }
  `,
  styleUrl: './status-capsule.css',
  host: { role: 'status', '[class.warning]': '!isOnline()', '[title]': 'tooltip()' },
})
export class StatusCapsule {
  private readonly connection = inject(ConnectionStatusService);
  private readonly t = injectTexts(frameTexts);

  protected readonly isOnline = computed(() => this.connection.getCurrentStatus().isOnline);
  protected readonly pending = computed(() => this.connection.getCurrentStatus().pendingSyncCount);
  protected readonly word = computed(() => this.t(this.isOnline() ? 'online' : 'offline'));
  protected readonly tooltip = computed(() =>
    this.pending() ? `${this.word()} (${this.pending()} ${this.t('pending')})` : this.word(),
  );
}
