import { Pipe, type PipeTransform, inject } from '@angular/core';
import { STOCK_REASONS, type StockReason } from '../../../domain/stock-reasons.ts';
import { TranslationService } from '../i18n/translation-service.ts';

/** Impure, so that a change of language shows at once. */
@Pipe({ name: 'stockReason', pure: false })
export class StockReasonPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform(reason: StockReason): string {
    return this.translation.say(STOCK_REASONS[reason].name);
  }
}
