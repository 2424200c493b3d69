import { Component, computed, input } from '@angular/core';
import {
  LucideBanknote,
  LucideBriefcase,
  LucideBrushCleaning,
  LucideCoffee,
  LucideCreditCard,
  LucideCylinder,
  LucideDynamicIcon,
  LucideFlame,
  LucideFuel,
  LucideHospital,
  LucideHouse,
  type LucideIcon,
  LucideLightbulb,
  LucideMegaphone,
  LucideNotebookPen,
  LucideNut,
  LucidePackage,
  LucideReceipt,
  LucideScissors,
  LucideShowerHead,
  LucideSmartphone,
  LucideSoapDispenserDroplet,
  LucideTag,
  LucideTruck,
  LucideUser,
  LucideUsers,
  LucideUtensils,
  LucideWrench,
} from '@lucide/angular';

/** Categories keep an emoji, which computers draw each in its own way and some not at all. */
const DRAWN = new Map<string, LucideIcon>([
  ['🏷️', LucideTag],
  ['⛽', LucideFuel],
  ['🍽️', LucideUtensils],
  ['📦', LucidePackage],
  ['🛢️', LucideCylinder],
  ['🔩', LucideNut],
  ['🧴', LucideSoapDispenserDroplet],
  ['🧹', LucideBrushCleaning],
  ['📱', LucideSmartphone],
  ['🚿', LucideShowerHead],
  ['🔥', LucideFlame],
  ['🧾', LucideReceipt],
  ['🏠', LucideHouse],
  ['👥', LucideUsers],
  ['🚚', LucideTruck],
  ['📣', LucideMegaphone],
  ['☕', LucideCoffee],
  ['💡', LucideLightbulb],
  ['🔧', LucideWrench],
  ['👤', LucideUser],
  ['💳', LucideCreditCard],
  ['📝', LucideNotebookPen],
  ['👨‍👩‍👧‍👦', LucideUsers],
  ['🏥', LucideHospital],
  ['💼', LucideBriefcase],
  ['💈', LucideScissors],
  ['💸', LucideBanknote],
]);

/** The icon of a category, given as the emoji that it keeps. */
@Component({
  selector: 'app-expense-icon',
  imports: [LucideDynamicIcon],
  template: `<svg [lucideIcon]="drawn()"></svg>`,
})
export class ExpenseIcon {
  readonly emoji = input.required<string>();
  protected readonly drawn = computed(() => DRAWN.get(this.emoji()) ?? LucideTag);
}
