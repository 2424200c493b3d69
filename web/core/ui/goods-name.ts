import { Pipe, type PipeTransform, inject } from '@angular/core';
import { type NamedLine, nameOf } from '../../../domain/names.ts';
import { TranslationService } from '../i18n/translation-service.ts';

/** What a line of a sale or purchase calls its goods. Impure, so that a change of language shows at once. */
@Pipe({ name: 'goodsName', pure: false })
export class GoodsNamePipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform(line: NamedLine): string {
    return nameOf(line, this.translation.language());
  }
}
