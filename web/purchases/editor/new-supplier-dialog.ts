import { Component, inject, output, signal } from '@angular/core';
import { isPhoneNumber } from '../../../domain/phones.ts';
import { type Supplier } from '../../../domain/records/party.ts';
import { SupplierService } from '../../api/supplier-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { Sending } from '../../core/http/sending.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { editorTexts } from './texts.ts';

/** Adds a supplier with what is known at the door. */
@Component({
  selector: 'app-new-supplier-dialog',
  imports: [CheckedForm, Dialog, FieldProblem],
  template: `
    <app-dialog size="small" [heading]="t('addSupplier')" [busy]="sending.isBusy()" (closed)="closed.emit()">
      <form id="new-supplier" class="stack" appCheckedForm (submitted)="save()">
        @if (sending.error()) {
          <p class="banner danger" role="alert">{{ sending.error() }}</p>
        }
        <label class="field" [problem]="name().trim() ? '' : t('nameRequired')">
          <span class="required">{{ t('supplierName') }}</span>
          <input #nameField maxlength="255" [value]="name()" (input)="name.set(nameField.value)" />
        </label>
        <label class="field" [problem]="isPhoneValid() ? '' : t('invalidPhoneNumber')">
          <span>{{ t('phoneNumber') }}</span>
          <input
            #phoneField
            type="tel"
            [placeholder]="t('phoneNumberPlaceholder')"
            [value]="phone()"
            (input)="phone.set(phoneField.value)"
          />
        </label>
        <label class="field">
          <span>{{ t('address') }}</span>
          <input
            #addressField
            maxlength="500"
            [value]="address()"
            (input)="address.set(addressField.value)"
          />
        </label>
      </form>
      <footer>
        <button type="button" class="button" (click)="closed.emit()">{{ t('cancel') }}</button>
        <button form="new-supplier" class="button primary">
          {{ sending.isBusy() ? t('saving') + '...' : t('create') }}
        </button>
      </footer>
    </app-dialog>
  `,
})
export class NewSupplierDialog {
  readonly saved = output<Supplier>();
  readonly closed = output();

  private readonly attempt = new Attempt('new-supplier');
  private readonly suppliers = inject(SupplierService);
  protected readonly t = injectTexts(editorTexts);
  protected readonly sending = new Sending();
  protected readonly name = signal('');
  protected readonly phone = signal('');
  protected readonly address = signal('');
  protected readonly isPhoneValid = () => !this.phone().trim() || isPhoneNumber(this.phone());

  protected save(): void {
    const request = {
      name: this.name().trim(),
      phoneNumber: this.phone().trim() || undefined,
      address: this.address().trim() || undefined,
    };
    this.sending.send(
      this.suppliers.create(request, this.attempt),
      supplier => this.saved.emit(supplier),
      error => errorText(error, this.t('errorSavingSupplier')),
    );
  }
}
