import { Component, input, model } from '@angular/core';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { ShowPassword } from '../../core/ui/show-password.ts';

let count = 0;

@Component({
  selector: 'app-password-field',
  imports: [FieldProblem, ShowPassword],
  template: `
    <div class="field" [problem]="problem()">
      <label [for]="id">{{ label() }}</label>
      <div class="input with-parts">
        <input
          [id]="id"
          #word
          type="password"
          maxlength="200"
          [autocomplete]="autocomplete()"
          [value]="value()"
          (input)="value.set(word.value)"
        />
        <app-show-password [field]="word" />
      </div>
    </div>
  `,
})
export class PasswordField {
  readonly label = input.required<string>();
  readonly problem = input('');
  readonly autocomplete = input<'current-password' | 'new-password'>('new-password');
  readonly value = model.required<string>();

  protected readonly id = `password-${++count}`;
}
