import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { newsOfOthers } from '../../core/http/api-error.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { type AppearanceTheme, LIMITS } from '../../core/theme/appearance-theme.ts';
import { ThemeService } from '../../core/theme/theme-service.ts';
import { appearanceTexts } from '../texts.ts';

const LOW_CONTRAST_BELOW = 0.75;

/** The editor of the look. Every change shows at once everywhere. */
@Component({
  selector: 'app-appearance-settings',
  templateUrl: './appearance-settings.html',
  styleUrl: './appearance-settings.css',
})
export class AppearanceSettingsWidget {
  private readonly themes = inject(ThemeService);
  protected readonly t = injectTexts(appearanceTexts);
  protected readonly theme = toSignal(this.themes.theme$, { requireSync: true });

  protected readonly colours = [
    {
      key: 'primary',
      label: 'appearancePrimary',
      presets: ['#667eea', '#2563eb', '#0f766e', '#b91c1c', '#7c3aed', '#0891b2'],
    },
    {
      key: 'accent',
      label: 'appearanceAccent',
      presets: ['#764ba2', '#475569', '#15803d', '#d97706', '#be185d', '#1e293b'],
    },
  ] as const;
  protected readonly sliders = [
    {
      key: 'surfaceOpacity',
      label: 'appearanceOpacity',
      step: 0.01,
      show: (value: number) => value.toFixed(2),
    },
    { key: 'blurPx', label: 'appearanceBlur', step: 1, show: (value: number) => `${value}px` },
    { key: 'radiusPx', label: 'appearanceRadius', step: 1, show: (value: number) => `${value}px` },
  ] as const;
  protected readonly limits = LIMITS;

  protected readonly isClassic = computed(() => this.theme().mode === 'classic');
  protected readonly lowContrast = computed(
    () => !this.isClassic() && this.theme().surfaceOpacity < LOW_CONTRAST_BELOW,
  );
  protected readonly saving = signal(false);
  protected readonly hasFailed = signal(false);
  protected readonly message = signal('');

  protected preview<Key extends keyof AppearanceTheme>(key: Key, value: AppearanceTheme[Key]): void {
    this.themes.preview({ [key]: value });
  }

  protected save(): Promise<void> {
    return this.run(this.themes.save(), 'appearanceSaved');
  }

  protected reset(): Promise<void> {
    return this.run(this.themes.reset(), 'appearanceReset');
  }

  private async run(work: Promise<void>, done: 'appearanceSaved' | 'appearanceReset'): Promise<void> {
    this.saving.set(true);
    this.message.set('');
    this.hasFailed.set(false);
    const text = await work.then(
      () => this.t(done),
      (error: unknown) => {
        this.hasFailed.set(true);
        return newsOfOthers(error) ?? this.t('appearanceSaveFailed');
      },
    );
    this.message.set(text);
    this.saving.set(false);
  }
}
