import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { type PriceList, type PriceListRequest } from '../../../domain/records/price-list.ts';
import { PriceListService } from '../../api/price-list-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { Attempt } from '../../core/http/attempt.ts';
import { Edit } from '../../core/http/edit.ts';
import { Sending } from '../../core/http/sending.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { CheckedForm } from '../../core/ui/checked-form.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { priceListTexts } from './texts.ts';

const SHORTEST_NAME = 2;

const requestOf = ({ nameEn, nameAr, description, isDefault }: PriceList): PriceListRequest => ({
  nameEn,
  nameAr,
  description,
  isDefault,
});

/** Adds a price list, or changes the one given. */
@Component({
  selector: 'app-price-list-dialog',
  imports: [CheckedForm, Dialog, FieldProblem],
  templateUrl: './price-list-dialog.html',
})
export class PriceListDialog {
  readonly list = input.required<PriceList | null>();
  readonly saved = output();
  readonly closed = output();

  private readonly attempt = new Attempt('price-list');
  private readonly edit = computed(
    () =>
      new Edit(this.list(), requestOf, [
        { fields: ['nameEn'], label: this.t('priceListNameEn') },
        { fields: ['nameAr'], label: this.t('priceListNameAr') },
        { fields: ['description'], label: this.t('description') },
      ]),
  );
  private readonly service = inject(PriceListService);

  protected readonly t = injectTexts(priceListTexts);
  protected readonly nameEn = linkedSignal(() => this.list()?.nameEn ?? '');
  protected readonly nameAr = linkedSignal(() => this.list()?.nameAr ?? '');
  protected readonly description = linkedSignal(() => this.list()?.description ?? '');
  protected readonly isDefault = linkedSignal(() => this.list()?.isDefault ?? false);
  protected readonly sending = new Sending();

  protected problemOf(name: string): string {
    return name.trim().length < SHORTEST_NAME ? this.t('nameRequired') : '';
  }

  protected save(): void {
    const request = {
      nameEn: this.nameEn(),
      nameAr: this.nameAr(),
      description: this.description(),
      isDefault: this.isDefault(),
    };
    const list = this.list();
    this.sending.send(
      list ? this.service.update(list.id, this.edit(), request) : this.service.create(request, this.attempt),
      () => this.saved.emit(),
      error => errorText(error, this.t('savePriceListFailed')),
    );
  }
}
