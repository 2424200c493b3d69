import { Component, inject, model, output } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { ExpenseCategoryService } from './expense-category-service.ts';
import { ExpenseIcon } from './expense-icon.ts';
import { expenseTexts } from './texts.ts';

/** The category of a new expense, chosen with one press. */
@Component({
  selector: 'app-expense-category-tiles',
  imports: [ExpenseIcon, Icon],
  template: `
    @for (category of categories.operatingCategories(); track category) {
      <button
        type="button"
        [attr.aria-pressed]="category === chosen()"
        [title]="categories.labelFor(category)"
        (click)="chosen.set(category)"
      >
        <app-expense-icon [emoji]="categories.categoryIcon(category)" />
        <span class="clamp">{{ categories.labelFor(category) }}</span>
      </button>
    }
    <button type="button" class="new" (click)="add.emit()">
      <svg icon="plus"></svg>
      <span class="clamp">{{ t('newExpenseType') }}</span>
    </button>
  `,
  styleUrl: './category-tiles.css',
  host: { role: 'group' },
})
export class CategoryTiles {
  readonly chosen = model.required<string>();
  readonly add = output();

  protected readonly categories = inject(ExpenseCategoryService);
  protected readonly t = injectTexts(expenseTexts);
}
