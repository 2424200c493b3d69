import { Component, computed, effect, inject, signal } from '@angular/core';
import { hostBridge } from '../../core/environment/host-bridge.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { latest } from '../../core/ui/latest.ts';
import { Spinner } from '../../core/ui/spinner.ts';
import { type ReleaseNotes, ReleaseNotesService } from '../../help/shared/release-notes-service.ts';
import { SettingsCard } from './settings-card.ts';
import { settingsTexts } from './texts.ts';

@Component({
  selector: 'app-whats-new-card',
  imports: [SettingsCard, Spinner],
  template: `
    <app-settings-card icon="sparkles" [heading]="t('whatsNewSection')" [text]="t('whatsNewDesc')">
      @if (runningVersion) {
        <p>
          {{ t('whatsNewRunningVersion') }}: <span class="num">v{{ runningVersion }}</span>
        </p>
      }
      @if (notes(); as notes) {
        @if (meta()) {
          <p class="muted">
            <span class="num">{{ meta() }}</span>
          </p>
        }
        <ul>
          @for (bullet of notes.bullets; track $index) {
            <li>{{ bullet }}</li>
          }
        </ul>
      } @else if (notes() === null) {
        <p>{{ t('whatsNewEmpty') }}</p>
      } @else {
        <app-spinner [text]="t('loading')" />
      }
    </app-settings-card>
  `,
  styles: `
    ul {
      display: grid;
      gap: var(--space-2);
      padding-inline-start: var(--space-5);
      list-style: disc;
    }
  `,
})
export class WhatsNewCard {
  protected readonly t = injectTexts(settingsTexts);
  protected readonly runningVersion = hostBridge()?.appVersion ?? '';
  /** Null when this version has none. */
  protected readonly notes = signal<ReleaseNotes | null | undefined>(undefined);
  protected readonly meta = computed(() => {
    const { version, releaseDate } = this.notes() ?? {};
    const other = version && version !== this.runningVersion && `v${version}`;
    return [other, releaseDate].filter(Boolean).join(' · ');
  });

  constructor() {
    const service = inject(ReleaseNotesService);
    const { language } = inject(TranslationService);
    const newest = latest();
    effect(() => {
      newest(service.get(language())).subscribe(notes => this.notes.set(notes));
    });
  }
}
