import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { map, switchMap } from 'rxjs';
import type { Category, CategoryRequest } from '../../../domain/records/category.ts';
import { CategoryService } from '../../api/category-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { Sending } from '../../core/http/sending.ts';
import { typedOver } from '../../core/http/typed-over.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { Icon } from '../../core/ui/icon.ts';
import { categoryTexts } from './texts.ts';

const SHORTEST_NAME = 2;

/** Adds a category, or changes the one given. */
@Component({
  selector: 'app-category-dialog',
  imports: [CheckedForm, Dialog, FieldProblem, Icon],
  templateUrl: './category-dialog.html',
})
export class CategoryDialog {
  readonly category = input.required<Category | null>();
  readonly saved = output();
  readonly suggest = output();
  readonly closed = output();

  private readonly attempt = new Attempt('category');
  private readonly service = inject(CategoryService);

  protected readonly t = injectTexts(categoryTexts);
  protected readonly name = linkedSignal(() => this.category()?.name ?? '');
  protected readonly description = linkedSignal(() => this.category()?.description ?? null);
  protected readonly sending = new Sending();
  protected readonly isNameValid = computed(() => this.name().trim().length >= SHORTEST_NAME);

  private update(category: Category, request: CategoryRequest) {
    return this.service.getAll().pipe(
      map(categories => categories.find(({ id }) => id === category.id)),
      switchMap(now => this.service.update(category.id, typedOver(request, category, now))),
    );
  }

  protected save(): void {
    const request = { name: this.name(), description: this.description() };
    const category = this.category();
    this.sending.send(
      category ? this.update(category, request) : this.service.create(request, this.attempt),
      () => this.saved.emit(),
      error => errorText(error, this.t('errorSavingCategory')),
    );
  }
}
