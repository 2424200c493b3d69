import { Pipe, type PipeTransform, inject } from '@angular/core';
import { round } from '../../../domain/money.ts';
import { unitLabelFor } from '../../../domain/units.ts';
import { TranslationService } from '../i18n/translation-service.ts';

export interface PackagedLine {
  quantity?: number | null;
  baseUnit?: string | null;
  packaging?: { conversionFactor?: number | null } | null;
}

const grouped = new Intl.NumberFormat('en-US', { maximumFractionDigits: 3 });

/** What a packaged quantity is in base units, "24 piece" for 2 boxes of 12; empty where that says nothing new. */
export function baseUnitEquivalentText(line: PackagedLine | null | undefined, language: string): string {
  const factor = line?.packaging?.conversionFactor;
  const quantity = line?.quantity;
  if (!line?.baseUnit || !isUsable(factor) || !isUsable(quantity)) return '';
  if (factor < 0 || Math.abs(factor - 1) <= 1e-9) return '';
  return `${grouped.format(round(Math.abs(quantity * factor), 3))} ${unitLabelFor(line.baseUnit, language)}`;
}

const isUsable = (value: number | null | undefined): value is number => Number.isFinite(value) && value !== 0;

/** The same in brackets behind a quantity. */
@Pipe({ name: 'baseEquivalent', pure: false })
export class BaseEquivalentPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform(line: PackagedLine | null | undefined): string {
    const text = baseUnitEquivalentText(line, this.translation.language());
    return text && ` (${text})`;
  }
}
