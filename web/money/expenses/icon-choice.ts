import { Component, model } from '@angular/core';
import { ExpenseIcon } from './expense-icon.ts';
import { expenseIconPalette } from './expense-icons.ts';

@Component({
  selector: 'app-expense-icon-choice',
  imports: [ExpenseIcon],
  template: `
    @for (icon of icons; track icon) {
      <button
        type="button"
        class="button quiet icon"
        [attr.aria-label]="icon"
        [attr.aria-pressed]="icon === chosen()"
        (click)="chosen.set(icon)"
      >
        <app-expense-icon [emoji]="icon" />
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-1);
    }
    button {
      font-size: 1.25rem;
    }
  `,
  host: { role: 'group' },
})
export class IconChoice {
  readonly chosen = model.required<string>();
  protected readonly icons = expenseIconPalette;
}
