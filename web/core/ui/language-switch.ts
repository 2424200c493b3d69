import { Component, computed, inject } from '@angular/core';
import { LucideLanguages } from '@lucide/angular';
import { TranslationService } from '../i18n/translation-service.ts';

/** One press to the other language, named as its readers know it. */
@Component({
  selector: 'app-language-switch',
  imports: [LucideLanguages],
  template: `
    <button type="button" class="button quiet" [lang]="other()" (click)="translation.setLanguage(other())">
      <svg lucideLanguages></svg> {{ other() === 'ar' ? 'العربية' : 'English' }}
    </button>
  `,
})
export class LanguageSwitch {
  protected readonly translation = inject(TranslationService);
  protected readonly other = computed(() => (this.translation.language() === 'ar' ? 'en' : 'ar'));
}
