import { Component, computed, inject, output, signal } from '@angular/core';
import { type Expense, type ExpenseRequest } from '../../../domain/records/expense.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { LastingKey } from '../../core/http/request-key.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { PinService } from '../../core/pin/pin-service.ts';
import { latest } from '../../core/ui/latest.ts';
import { Spinner } from '../../core/ui/spinner.ts';
import { ShiftService } from '../../shifts/shared/shift-service.ts';
import { CashMovement } from '../cash-movement/cash-movement.ts';
import { MovementAmount } from '../cash-movement/movement-amount.ts';
import { MovementDate } from '../cash-movement/movement-date.ts';
import { NotesField } from '../../core/recording/notes-field.ts';
import { RecordingDialog } from '../../core/recording/recording-dialog.ts';
import { Recording } from '../../core/recording/recording.ts';
import { type SummaryRow } from '../../core/recording/summary-rows.ts';
import { CategoryTiles } from './category-tiles.ts';
import { ExpenseCategoryService } from './expense-category-service.ts';
import { ExpenseService } from './expense-service.ts';
import { ExpenseTypesManagerDialog } from './expense-types-manager-dialog.ts';
import { expenseTexts } from './texts.ts';
import { TodaysCashOuts } from './todays-cash-outs.ts';

/** Records an expense paid from the till, and shows today's. */
@Component({
  selector: 'app-expense-modal',
  imports: [
    CategoryTiles,
    ExpenseTypesManagerDialog,
    MovementAmount,
    MovementDate,
    NotesField,
    RecordingDialog,
    Spinner,
    TodaysCashOuts,
  ],
  providers: [CashMovement],
  templateUrl: './expense-dialog.html',
})
export class ExpenseDialog {
  /** Something was recorded or cancelled. */
  readonly saved = output();
  readonly closed = output();

  private readonly service = inject(ExpenseService);
  private readonly pin = inject(PinService);
  private readonly shifts = inject(ShiftService);
  private readonly hasShifts = inject(ClientConfigService).isFeatureEnabled('shifts');
  private readonly categories = inject(ExpenseCategoryService);
  private readonly newest = latest();
  private readonly key = new LastingKey();

  protected readonly t = injectTexts(expenseTexts);
  protected readonly movement = inject(CashMovement);
  protected readonly recording = new Recording(this);

  protected readonly isPinGiven = signal(false);
  protected readonly tab = signal<'new' | 'today'>('new');
  protected readonly isManagingTypes = signal(false);
  protected readonly todays = signal<readonly Expense[]>([]);
  protected readonly isLoadingTodays = signal(false);

  private readonly chosenCategory = signal('Other');
  /** A type that was removed meanwhile isn't offered any more. */
  protected readonly category = computed(() => {
    const chosen = this.chosenCategory();
    return this.categories.operatingCategories().includes(chosen) ? chosen : 'Other';
  });
  protected readonly isDateLocked = computed(() => this.hasShifts && !!this.shifts.activeShift);

  constructor() {
    this.categories.load();
    void this.askForPin();
  }

  protected choose(category: string): void {
    this.chosenCategory.set(category);
    this.isManagingTypes.set(false);
  }

  protected show(tab: 'new' | 'today'): void {
    this.recording.error.set('');
    this.tab.set(tab);
    if (tab === 'today') this.loadTodays();
  }

  protected summary(): SummaryRow[] {
    const { movement, t } = this;
    return [
      [t('amount'), movement.amountText()],
      [t('expenseCategory'), this.categories.labelFor(this.category())],
      [t('notes'), movement.notes()],
      [t('expenseDate'), movement.earlierDate()],
    ];
  }

  protected save(): void {
    const expense = { ...this.movement.request(), category: this.category() };
    const date = this.movement.earlierDate();
    // Sent again after a lost answer it is the same expense, although the time has gone on.
    const idempotencyKey = this.key.of({ ...expense, date });
    const request: ExpenseRequest = { ...expense, expenseDate: date && `${date}T${timeOfDay()}` };
    this.recording.send(this.service.create(request, { idempotencyKey }), this.t('errorSavingExpense'));
  }

  protected async cancel({ id }: Expense): Promise<void> {
    if (!(await this.pin.isGiven('cancelExpense'))) return;
    this.recording.sending.send(
      this.service.cancel(id),
      cancelled => {
        this.todays.update(all => all.map(expense => (expense.id === id ? cancelled : expense)));
        this.saved.emit();
      },
      error => errorText(error, this.t('errorSavingExpense')),
    );
  }

  private async askForPin(): Promise<void> {
    if (!(await this.pin.isGiven('payFromTill'))) return this.closed.emit();
    this.isPinGiven.set(true);
    this.loadTodays();
  }

  private loadTodays(): void {
    this.isLoadingTodays.set(true);
    this.newest(this.service.getTodayExpenses()).subscribe({
      next: ({ content }) => {
        this.todays.set(content);
        this.isLoadingTodays.set(false);
      },
      error: () => this.isLoadingTodays.set(false),
    });
  }
}

/** Such as 09:05:07. */
const timeOfDay = (): string => new Date().toTimeString().slice(0, 8);
