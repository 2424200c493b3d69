import { Component, computed, inject, input } from '@angular/core';
import { sumOf } from '../../../domain/money.ts';
import { type AccountStatement, type StatementOpenInvoice } from '../../../domain/records/statement.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { DayPipe } from '../../core/ui/day.ts';
import { RowBlock, inBlocks } from '../../core/ui/row-block.ts';
import { ScrollArea } from '../../core/ui/scroll-area.ts';
import { gapOf } from './statement-figures.ts';
import { StatementPrintService, isSupplier } from './statement-print-service.ts';
import { statementTexts } from './texts.ts';

/** The invoices that are open today. */
@Component({
  selector: 'app-statement-invoices',
  imports: [DayPipe, RowBlock, ScrollArea],
  templateUrl: './statement-invoices.html',
  styleUrl: './statement-tables.css',
  host: { class: 'stack' },
})
export class StatementInvoices {
  readonly statement = input.required<AccountStatement>();

  protected readonly wording = inject(StatementPrintService);
  protected readonly t = injectTexts(statementTexts);
  protected readonly gapOf = gapOf;
  protected readonly sumOf = sumOf;
  protected readonly columns = [
    ['stmtColValue', ({ total }: StatementOpenInvoice) => total],
    ['stmtColPaid', ({ paid }: StatementOpenInvoice) => paid],
    ['stmtColReturned', ({ returned }: StatementOpenInvoice) => returned],
    ['stmtColRemaining', ({ remaining }: StatementOpenInvoice) => remaining],
  ] as const;

  protected readonly supplier = computed(() => isSupplier(this.statement()));
  protected readonly blocks = computed(() => inBlocks(this.statement().openInvoices));

  protected readonly money = (amount: number): string => this.wording.money(this.statement(), amount);
  protected readonly signOf = (amount: number) => this.wording.signOf(this.statement(), amount);
}
