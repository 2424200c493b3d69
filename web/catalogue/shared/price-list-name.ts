import { Pipe, type PipeTransform, inject } from '@angular/core';
import { type PriceList } from '../../../domain/records/price-list.ts';
import { TranslationService } from '../../core/i18n/translation-service.ts';

/** Impure, so that a change of language shows at once. */
@Pipe({ name: 'priceListName', pure: false })
export class PriceListNamePipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform({ nameAr, nameEn }: Pick<PriceList, 'nameAr' | 'nameEn'>): string {
    return this.translation.language() === 'ar' ? nameAr : nameEn;
  }
}
