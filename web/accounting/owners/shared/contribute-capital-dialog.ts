import { Component, inject, output } from '@angular/core';
import { errorText } from '../../../core/http/api-error.ts';
import { LastingKey } from '../../../core/http/request-key.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { Dialog } from '../../../core/ui/dialog.ts';
import { Spinner } from '../../../core/ui/spinner.ts';
import { AmountField } from '../../shared/cash-movement/amount-field.ts';
import { CashMovement } from '../../shared/cash-movement/cash-movement.ts';
import { DateField } from '../../shared/cash-movement/date-field.ts';
import { NotesField } from '../../shared/cash-movement/notes-field.ts';
import { Recorded } from '../../shared/cash-movement/recorded.ts';
import { Recording } from '../../shared/cash-movement/recording.ts';
import { type SummaryRow, SummaryRows } from '../../shared/cash-movement/summary-rows.ts';
import { capitalRequest } from './capital-request.ts';
import { OwnerResolution } from './owner-resolution.ts';
import { PartnerPicker } from './partner-picker.ts';
import { ShareholderService } from './shareholder-service.ts';
import { ownerTexts } from './texts.ts';

/** Cash that an owner puts into the business. */
@Component({
  selector: 'app-contribute-capital-modal',
  imports: [AmountField, DateField, Dialog, NotesField, PartnerPicker, Recorded, Spinner, SummaryRows],
  providers: [CashMovement],
  templateUrl: './contribute-capital-dialog.html',
})
export class ContributeCapitalDialog {
  readonly saved = output();
  readonly closed = output();

  private readonly service = inject(ShareholderService);
  private readonly key = new LastingKey();

  protected readonly t = injectTexts(ownerTexts);
  protected readonly movement = inject(CashMovement);
  protected readonly recording = new Recording(this);
  protected readonly owners = new OwnerResolution(error =>
    this.recording.sending.error.set(errorText(error, this.t('errorLoadingContributeCapital'))),
  );

  protected submit(): void {
    this.movement.touched.set(true);
    if (this.movement.isValid() && this.owners.owner()) this.recording.confirm();
  }

  protected summary(): SummaryRow[] {
    const { movement, t } = this;
    return [
      [t('amount'), movement.amountText(true)],
      [t('contributionDateLabel'), movement.isBackdated() ? movement.date() : ''],
      [t('notes'), movement.notes()],
    ];
  }

  protected save(): void {
    const request = capitalRequest(this.movement);
    const { id } = this.owners.owner()!;
    this.recording.send(
      this.service.contribute(id, request, { idempotencyKey: this.key.of({ id, ...request }) }),
      this.t('errorSavingContributeCapital'),
    );
  }
}
