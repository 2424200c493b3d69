import { Pipe, type PipeTransform } from '@angular/core';
import { type Category, isUncategorized } from '../../../domain/records/category.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';

/** The category that every shop begins with has a name in each language. Impure, so that a change of language shows. */
@Pipe({ name: 'categoryName', pure: false })
export class CategoryNamePipe implements PipeTransform {
  private readonly t = injectTexts();

  transform(category: Pick<Category, 'name'>): string {
    return isUncategorized(category) ? this.t('uncategorized') : category.name;
  }
}
