import { Pipe, type PipeTransform, inject } from '@angular/core';
import { currencyInfo, normalizeCode } from '../../../domain/currencies.ts';
import { TranslationService } from '../i18n/translation-service.ts';
import { ltrIsolate } from './party-debt.ts';

/** How buttons name a currency: "USD $", or in Arabic its symbol. */
export function currencyLabelText(code: string | null | undefined, translation: TranslationService): string {
  if (!code) return '';
  if (code === 'SYP') return translation.instant('sypNew');
  const info = currencyInfo(code);
  if (!info) return code;
  if (info.symbolEn !== info.code) return `${normalizeCode(code)} ${info.symbolEn}`;
  return translation.language() === 'ar' ? info.symbolAr : info.code;
}

/** The same, to stand within other text: "USD $" stays in this order in Arabic, too. */
export function currencyLabel(code: string | null | undefined, translation: TranslationService): string {
  const label = currencyLabelText(code, translation);
  return label && ltrIsolate(label);
}

// Not pure: it follows the language, too.
@Pipe({ name: 'currencyLabel', pure: false })
export class CurrencyLabelPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform(code: string | null | undefined): string {
    return currencyLabel(code, this.translation);
  }
}
