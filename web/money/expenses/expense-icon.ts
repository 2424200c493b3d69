import { Component, computed, input } from '@angular/core';
import { Icon, type IconName } from '../../core/ui/icon.ts';

/** Categories keep an emoji, which computers draw each in its own way and some not at all. */
const DRAWN = new Map<string, IconName>([
  ['🏷️', 'tag'],
  ['⛽', 'fuel'],
  ['🍽️', 'utensils'],
  ['📦', 'package'],
  ['🛢️', 'cylinder'],
  ['🔩', 'nut'],
  ['🧴', 'soapDispenserDroplet'],
  ['🧹', 'brushCleaning'],
  ['📱', 'smartphone'],
  ['🚿', 'showerHead'],
  ['🔥', 'flame'],
  ['🧾', 'receipt'],
  ['🏠', 'house'],
  ['👥', 'users'],
  ['🚚', 'truck'],
  ['📣', 'megaphone'],
  ['☕', 'coffee'],
  ['💡', 'lightbulb'],
  ['🔧', 'wrench'],
  ['👤', 'user'],
  ['💳', 'creditCard'],
  ['📝', 'notebookPen'],
  ['👨‍👩‍👧‍👦', 'users'],
  ['🏥', 'hospital'],
  ['💼', 'briefcase'],
  ['💈', 'scissors'],
  ['💸', 'banknote'],
]);

/** The icon of a category, given as the emoji that it keeps. */
@Component({
  selector: 'app-expense-icon',
  imports: [Icon],
  template: `<svg [icon]="drawn()"></svg>`,
  styles: `
    :host {
      flex: none;
    }
  `,
})
export class ExpenseIcon {
  readonly emoji = input.required<string>();
  protected readonly drawn = computed(() => DRAWN.get(this.emoji()) ?? 'tag');
}
