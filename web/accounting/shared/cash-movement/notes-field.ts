import { Component, inject } from '@angular/core';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { CashMovement } from './cash-movement.ts';
import { cashMovementTexts } from './texts.ts';

@Component({
  selector: 'app-movement-notes',
  template: `
    <label class="field">
      <span>{{ t('notes') }}</span>
      <textarea
        #field
        rows="2"
        maxlength="500"
        [placeholder]="t('optionalNotes')"
        [value]="movement.notes()"
        (input)="movement.notes.set(field.value)"
      ></textarea>
    </label>
  `,
})
export class NotesField {
  protected readonly movement = inject(CashMovement);
  protected readonly t = injectTexts(cashMovementTexts);
}
