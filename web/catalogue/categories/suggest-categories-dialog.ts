import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { Category } from '../../../domain/records/category.ts';
import { normalizeStoreType } from '../../../domain/store-types.ts';
import { CategoryService } from '../../api/category-service.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { presetOf, shopTypePresets } from '../../core/shop/shop-types.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { Icon } from '../../core/ui/icon.ts';
import { SuggestedName } from '../shared/suggested-name.ts';
import { type SuggestionRow, namesToCreate, suggestCategories } from './suggestions.ts';
import { categoryTexts } from './texts.ts';

/** Offers the usual categories of a kind of shop and creates the chosen ones in one go. */
@Component({
  selector: 'app-suggest-categories',
  imports: [Dialog, Icon, SuggestedName],
  templateUrl: './suggest-categories-dialog.html',
  styleUrl: './suggest-categories-dialog.css',
})
export class SuggestCategoriesDialog {
  readonly existing = input.required<readonly Category[]>();
  /** Part of a new shop's first steps. */
  readonly guided = input(false);
  /** Carries the names that couldn't be created. */
  readonly created = output<readonly string[]>();
  readonly closed = output();

  private readonly service = inject(CategoryService);
  private readonly translation = inject(TranslationService);

  protected readonly t = injectTexts(categoryTexts);
  protected readonly language = this.translation.language;
  protected readonly shopTypes = shopTypePresets;
  protected readonly shopType = signal<string>(
    normalizeStoreType(inject(ClientConfigService).get().storeType),
  );
  protected readonly creating = signal(false);

  private readonly suggestions = computed(() =>
    suggestCategories(presetOf(this.shopType()), this.existing(), this.language()),
  );
  protected readonly skipped = computed(() => this.suggestions().skipped);
  protected readonly rows = linkedSignal(() => this.suggestions().rows);
  protected readonly count = computed(
    () => this.rows().filter(row => row.selected && row.name.trim()).length,
  );

  protected change(index: number, change: Partial<SuggestionRow>): void {
    this.rows.update(rows => rows.map((row, at) => (at === index ? { ...row, ...change } : row)));
  }

  protected remove(index: number): void {
    this.rows.update(rows => rows.filter((_, at) => at !== index));
  }

  protected addRow(): void {
    this.rows.update(rows => [...rows, { name: '', selected: true }]);
  }

  protected toggleAll(): void {
    this.rows.update(rows => {
      const selected = !rows.every(row => row.selected);
      return rows.map(row => ({ ...row, selected }));
    });
  }

  protected async create(): Promise<void> {
    const names = namesToCreate(this.rows(), this.existing());
    if (!names.length || this.creating()) return;
    this.creating.set(true);
    const failed: string[] = [];
    for (const name of names) {
      const attempt = new Attempt(`category-${name}`);
      await firstValueFrom(this.service.create({ name }, attempt)).catch(() => failed.push(name));
    }
    this.created.emit(failed);
  }
}
