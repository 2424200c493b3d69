import { Injectable, inject } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import {
  type ExpenseCategory,
  type ExpenseCategoryRequest,
  builtInExpenseCategories,
  expenseCategoryLabel,
  isPersonalExpenseCategory,
} from '../../../domain/records/expense.ts';
import { ApiService, inList } from '../../core/http/api-service.ts';
import { type Attempt } from '../../core/http/attempt.ts';
import { type Edit } from '../../core/http/edit.ts';
import { TranslationService } from '../../core/i18n/translation-service.ts';
import { LiveValue } from '../../core/live-value.ts';
import { BUILT_IN_ICONS, UNKNOWN_ICON, expenseIconPalette } from './expense-icons.ts';

/** The categories of expenses: the built-in ones and those that the shop added, which are loaded once. */
@Injectable({ providedIn: 'root' })
export class ExpenseCategoryService {
  private readonly api = inject(ApiService);
  private readonly translation = inject(TranslationService);
  private readonly list = new LiveValue<readonly ExpenseCategory[]>([]);
  private isLoaded = false;

  readonly changes = this.list.changes;

  /** The shop's own. */
  get custom(): readonly ExpenseCategory[] {
    return this.list.value;
  }

  /** Every view of categories calls it when it opens; after a failure the next one tries again. */
  load(force = false): void {
    if (this.isLoaded && !force) return;
    this.isLoaded = true;
    this.api.get<ExpenseCategory[] | null>('/expense-categories').subscribe({
      next: categories => this.list.set(categories ?? []),
      error: () => (this.isLoaded = false),
    });
  }

  add(name: string, icon: string | null, attempt: Attempt): Observable<ExpenseCategory> {
    return this.api
      .record<ExpenseCategory>(attempt, '/expense-categories', { name, icon })
      .pipe(tap(added => this.list.set([...this.custom, added])));
  }

  update(
    id: number,
    edit: Edit<ExpenseCategory, ExpenseCategoryRequest>,
    typed: ExpenseCategoryRequest,
  ): Observable<ExpenseCategory> {
    return this.api
      .edit(`/expense-categories/${id}`, edit, typed, inList<ExpenseCategory>('/expense-categories', id))
      .pipe(tap(updated => this.list.set(this.custom.map(each => (each.id === id ? updated : each)))));
  }

  remove(id: number): Observable<unknown> {
    return this.api
      .delete(`/expense-categories/${id}`)
      .pipe(tap(() => this.list.set(this.custom.filter(each => each.id !== id))));
  }

  /** What a new expense can be recorded under. */
  operatingCategories(): string[] {
    const builtIn = builtInExpenseCategories.filter(
      name => name !== 'Other' && !isPersonalExpenseCategory(name),
    );
    return [...builtIn, ...this.custom.map(({ name }) => name), 'Other'];
  }

  labelFor(category: string): string {
    return expenseCategoryLabel(category, this.translation.language());
  }

  /** The icon that the shop chose for a category of its own. */
  iconFor(category: string): string | undefined {
    const own = this.custom.find(({ name }) => name === category);
    return own && (own.icon ?? expenseIconPalette[0]);
  }

  /** The icon of any category. */
  categoryIcon(category: string): string {
    return BUILT_IN_ICONS.get(category) ?? this.iconFor(category) ?? UNKNOWN_ICON;
  }
}
