import { Component, input, model } from '@angular/core';
import { injectTexts } from '../i18n/translation-service.ts';
import { recordingTexts } from './texts.ts';

/** What stands between the tags is added to the label. */
@Component({
  selector: 'app-notes-field',
  template: `
    <label class="field">
      <span>{{ t('notes') }}<ng-content /></span>
      <textarea
        #field
        rows="2"
        maxlength="500"
        [placeholder]="placeholder() ?? t('optionalNotes')"
        [value]="text()"
        (input)="text.set(field.value)"
      ></textarea>
    </label>
  `,
})
export class NotesField {
  readonly text = model.required<string>();
  readonly placeholder = input<string>();
  protected readonly t = injectTexts(recordingTexts);
}
