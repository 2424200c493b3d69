import { Component, input } from '@angular/core';
import { Icon, type IconName } from '../../core/ui/icon.ts';
import { CardMessage } from './card-message.ts';
import { type CardWork } from './card-work.ts';

/**
 * One subject of the settings: `<app-settings-card icon="store" [heading]="…" [text]="…" [work]="work">…</app-settings-card>`.
 * A card loads what it shows by itself, and stands in its tab in settings-screen.html.
 */
@Component({
  selector: 'app-settings-card',
  imports: [CardMessage, Icon],
  template: `
    <header>
      <span class="sign"><svg [icon]="icon()"></svg></span>
      <div class="grow">
        <h2>{{ heading() }}</h2>
        @if (text()) {
          <p class="muted small">{{ text() }}</p>
        }
      </div>
    </header>
    <ng-content />
    @if (work(); as work) {
      <app-card-message [work]="work" />
    }
  `,
  styleUrl: './settings-card.css',
  host: { class: 'card' },
})
export class SettingsCard {
  readonly icon = input.required<IconName>();
  readonly heading = input.required<string>();
  readonly text = input('');
  readonly work = input<CardWork>();
}
