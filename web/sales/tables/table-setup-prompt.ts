import { Component, output, signal } from '@angular/core';
import { MAX_TABLE_COUNT } from '../../../domain/records/table-order.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { parseTableCount } from './seats.ts';
import { TablePicture } from './table-picture.ts';
import { tableTexts } from './texts.ts';

/** Asks a shop without tables how many it has. */
@Component({
  selector: 'app-table-setup-prompt',
  imports: [CheckedForm, FieldProblem, NumberField, TablePicture],
  template: `
    <form class="card free" appCheckedForm (submitted)="next.emit(count()!)">
      <app-table-picture [seats]="4" shape="SQUARE" />
      <h2>{{ t('tablesCountAsk') }}</h2>
      <p class="muted">{{ t('tablesCountHint') }}</p>
      <label class="field" [problem]="parse(count()) ? '' : t('tablesCountWrong', { max })"
        ><span class="sr-only">{{ t('tablesCountTitle') }}</span>
        <input placeholder="10" [appNumber]="count()" (typed)="count.set($event)" />
      </label>
      <button class="button primary large">{{ t('next') }}</button>
    </form>
  `,
  styles: `
    form {
      display: grid;
      justify-items: center;
      gap: var(--space-3);
      max-inline-size: 30rem;
      margin: var(--space-6) auto;
      text-align: center;
    }
    .field {
      inline-size: 12rem;
    }
  `,
})
export class TableSetupPrompt {
  readonly next = output<number>();
  protected readonly t = injectTexts(tableTexts);
  protected readonly max = MAX_TABLE_COUNT;
  protected readonly parse = parseTableCount;
  protected readonly count = signal<number | null>(null);
}
