import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { Icon } from '../../core/ui/icon.ts';
import type { Category } from '../../../domain/records/category.ts';
import { errorText } from '../../core/http/api-error.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { CategoryService } from '../shared/category-service.ts';
import { Sending } from '../../core/http/sending.ts';
import { categoryTexts } from './texts.ts';

const SHORTEST_NAME = 2;

/** Adds a category, or changes the one given. */
@Component({
  selector: 'app-category-dialog',
  imports: [Dialog, Icon],
  templateUrl: './category-dialog.html',
})
export class CategoryDialog {
  readonly category = input.required<Category | null>();
  readonly saved = output();
  readonly suggest = output();
  readonly closed = output();

  private readonly service = inject(CategoryService);

  protected readonly t = injectTexts(categoryTexts);
  protected readonly name = linkedSignal(() => this.category()?.name ?? '');
  protected readonly description = linkedSignal(() => this.category()?.description ?? null);
  protected readonly touched = signal(false);
  protected readonly sending = new Sending();
  protected readonly isValid = computed(() => this.name().trim().length >= SHORTEST_NAME);

  protected save(): void {
    this.touched.set(true);
    if (!this.isValid()) return;
    const request = { name: this.name(), description: this.description() };
    const category = this.category();
    this.sending.send(
      category ? this.service.update(category.id, request) : this.service.create(request),
      () => this.saved.emit(),
      error => errorText(error, this.t('errorSavingCategory')),
    );
  }
}
