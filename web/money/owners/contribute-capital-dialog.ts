import { Component, inject, output } from '@angular/core';
import { ShareholderService } from '../../api/shareholder-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { NotesField } from '../../core/recording/notes-field.ts';
import { RecordingDialog } from '../../core/recording/recording-dialog.ts';
import { Recording } from '../../core/recording/recording.ts';
import { type SummaryRow } from '../../core/recording/summary-rows.ts';
import { CashMovement } from '../cash-fields/cash-movement.ts';
import { MovementAmount } from '../cash-fields/movement-amount.ts';
import { MovementDate } from '../cash-fields/movement-date.ts';
import { OwnerChoice } from './owner-choice.ts';
import { OwnerResolution } from './owner-resolution.ts';
import { ownerTexts } from './texts.ts';

/** Cash that an owner puts into the business. */
@Component({
  selector: 'app-contribute-capital-modal',
  imports: [MovementAmount, MovementDate, NotesField, OwnerChoice, RecordingDialog],
  providers: [CashMovement],
  templateUrl: './contribute-capital-dialog.html',
})
export class ContributeCapitalDialog {
  readonly saved = output();
  readonly closed = output();

  private readonly attempt = new Attempt('contribute-capital');
  private readonly service = inject(ShareholderService);

  protected readonly t = injectTexts(ownerTexts);
  protected readonly movement = inject(CashMovement);
  protected readonly recording = new Recording(this);
  protected readonly owners = new OwnerResolution(error =>
    this.recording.error.set(errorText(error, this.t('errorLoadingContributeCapital'))),
  );

  protected summary(): SummaryRow[] {
    const { movement, t } = this;
    return [
      [t('amount'), movement.amountText(true)],
      [t('contributionDateLabel'), movement.earlierDate()],
      [t('notes'), movement.notes()],
    ];
  }

  protected save(): void {
    const { id } = this.owners.owner()!;
    const request = { ...this.movement.request(), transactionDate: this.movement.earlierDate() };
    this.recording.send(
      this.service.contribute(id, request, this.attempt),
      this.t('errorSavingContributeCapital'),
    );
  }
}
