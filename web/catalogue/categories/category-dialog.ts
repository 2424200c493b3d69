import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { LucideSparkles } from '@lucide/angular';
import type { Category } from '../../../domain/records/category.ts';
import { errorText } from '../../core/http/api-error.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { CategoryService } from '../shared/category-service.ts';
import { categoryTexts } from './texts.ts';

const SHORTEST_NAME = 2;

/** Adds a category, or changes the one given. */
@Component({
  selector: 'app-category-dialog',
  imports: [Dialog, LucideSparkles],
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
  protected readonly saving = signal(false);
  protected readonly error = signal('');
  protected readonly isValid = computed(() => this.name().trim().length >= SHORTEST_NAME);

  protected save(): void {
    this.touched.set(true);
    if (!this.isValid() || this.saving()) return;
    this.saving.set(true);
    this.error.set('');
    this.send().subscribe({
      next: () => this.saved.emit(),
      error: error => {
        this.saving.set(false);
        this.error.set(errorText(error, this.t('errorSavingCategory')));
      },
    });
  }

  private send() {
    const request = { name: this.name(), description: this.description() };
    const category = this.category();
    return category ? this.service.update(category.id, request) : this.service.create(request);
  }
}
