import { Component, computed, inject } from '@angular/core';
import { TranslationService } from '../i18n/translation-service.ts';
import { Icon } from './icon.ts';

/** One press to the other language, named as its readers know it. */
@Component({
  selector: 'app-language-switch',
  imports: [Icon],
  template: `
    <button type="button" class="button quiet" [lang]="other()" (click)="translation.setLanguage(other())">
      <svg icon="languages"></svg> {{ other() === 'ar' ? 'العربية' : 'English' }}
    </button>
  `,
})
export class LanguageSwitch {
  protected readonly translation = inject(TranslationService);
  protected readonly other = computed(() => (this.translation.language() === 'ar' ? 'en' : 'ar'));
}
