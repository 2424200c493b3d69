import { Pipe, type PipeTransform, inject } from '@angular/core';
import { TranslationService } from '../i18n/translation-service.ts';

/** Impure, so that a change of language shows at once. */
@Pipe({ name: 'unitLabel', pure: false })
export class UnitLabelPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform(unit: string | null | undefined, count?: number | string | null): string {
    return this.translation.unitLabel(unit, count);
  }
}
