import { Component, model } from '@angular/core';
import { expenseIconPalette } from './expense-icons.ts';

@Component({
  selector: 'app-expense-icon-choice',
  template: `
    @for (icon of icons; track icon) {
      <button
        type="button"
        class="button quiet icon"
        [attr.aria-pressed]="icon === chosen()"
        (click)="chosen.set(icon)"
      >
        {{ icon }}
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
