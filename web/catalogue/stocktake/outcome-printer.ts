import { Injectable, inject } from '@angular/core';
import { type StocktakeSession } from '../../../domain/records/stocktake.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { TranslationService, injectTexts } from '../../core/i18n/translation-service.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { dayText } from '../../core/ui/day.ts';
import { ReceiptPrintService } from '../../printing/shared/receipt-print-service.ts';
import { changeText, quantityText } from '../shared/quantity-text.ts';
import { type StocktakeOutcomeRow, buildDetailRows, outcomeFigures } from './outcome.ts';
import { stocktakeTexts } from './texts.ts';

/** Puts the outcome of a stocktake on paper. */
@Injectable({ providedIn: 'root' })
export class OutcomePrinter {
  private readonly permissions = inject(PermissionsService);
  private readonly printer = inject(ReceiptPrintService);
  private readonly currency = inject(CurrencyService);
  private readonly translation = inject(TranslationService);
  private readonly t = injectTexts(stocktakeTexts);

  print(session: StocktakeSession): Promise<boolean> {
    const { t } = this;
    const ltr = (text: string) => this.currency.ltr(text);
    const rows = buildDetailRows(session);
    const { shortages, surpluses, covered, netImpact } = outcomeFigures(rows);
    const seesCosts = this.permissions.seesCosts();
    const figures = [
      { label: t('stocktakeConfirmShortages'), value: String(shortages) },
      { label: t('stocktakeConfirmSurpluses'), value: String(surpluses) },
      { label: t('stocktakeDetailCovered'), value: String(covered) },
      ...(seesCosts ? [{ label: t('financialImpact'), value: this.currency.format(netImpact) }] : []),
    ];
    const numbers = [
      t('stocktakeDetailExpected'),
      t('stocktakeDetailMovement'),
      t('stocktakeDetailCounted'),
      t('stocktakeDetailDiscrepancy'),
      ...(seesCosts ? [t('financialImpact')] : []),
    ];
    return this.printer.printReport({
      title: t('stockReconciliationTitle'),
      lines: [
        `${t('sessionLabel')} ${ltr(`#${session.id}`)} · ${ltr(dayText(session.openedAt, 'dayTime'))}`,
        ...(session.approvedBy ? [`${t('stocktakeHistoryApprovedBy')}: ${session.approvedBy}`] : []),
      ],
      figures,
      columns: [
        { heading: t('product'), kind: 'name' },
        { heading: t('unit'), kind: 'text' },
        ...numbers.map(heading => ({ heading, kind: 'number' }) as const),
      ],
      rows: rows.map(row => [...this.cellsOf(row), ...(seesCosts ? [this.impactOf(row)] : [])]),
      empty: t(session.status === 'APPROVED' ? 'stocktakeResultPerfect' : 'stocktakeHistoryNoAdjustments'),
    });
  }

  private cellsOf(row: StocktakeOutcomeRow): string[] {
    return [
      row.name,
      this.translation.unitLabel(row.baseUnit),
      quantityText(row.expectedQty),
      row.movementDuringCount ? changeText(row.movementDuringCount) : '—',
      quantityText(row.actualQty),
      row.discrepancy ? changeText(row.discrepancy) : `✓ ${this.t('stocktakeDetailCovered')}`,
    ];
  }

  private impactOf({ discrepancy, impactBase }: StocktakeOutcomeRow): string {
    return discrepancy && impactBase !== null ? this.currency.format(impactBase) : '—';
  }
}
