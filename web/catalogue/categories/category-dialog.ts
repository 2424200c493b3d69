import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import type { Category, CategoryRequest } from '../../../domain/records/category.ts';
import { CategoryService } from '../../api/category-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { Edit } from '../../core/http/edit.ts';
import { Sending } from '../../core/http/sending.ts';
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
  private readonly edit = computed(
    () =>
      new Edit(
        this.category(),
        ({ name, description }: Category): CategoryRequest => ({ name, description }),
        [
          { fields: ['name'], label: this.t('name') },
          { fields: ['description'], label: this.t('description') },
        ],
      ),
  );
  private readonly service = inject(CategoryService);

  protected readonly t = injectTexts(categoryTexts);
  protected readonly name = linkedSignal(() => this.category()?.name ?? '');
  protected readonly description = linkedSignal(() => this.category()?.description ?? null);
  protected readonly sending = new Sending();
  protected readonly isNameValid = computed(() => this.name().trim().length >= SHORTEST_NAME);

  protected save(): void {
    const request = { name: this.name(), description: this.description() };
    const category = this.category();
    this.sending.send(
      category
        ? this.service.update(category.id, this.edit(), request)
        : this.service.create(request, this.attempt),
      () => this.saved.emit(),
      error => errorText(error, this.t('errorSavingCategory')),
    );
  }
}
