import { Component, computed, inject, input, signal } from '@angular/core';
import { type Category } from '../../../domain/records/category.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { CurrencyService } from '../../core/currency/currency-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { CategoryNamePipe } from '../shared/category-name.ts';
import { StrayCode } from '../../devices/shared/stray-code.ts';
import { baseUnitsFor, isCurrencyLocked, isService, isShortForm } from './draft.ts';
import { ProductForm } from './product-form.ts';
import { productFormTexts } from './texts.ts';

/** What kind of product it is, its name and where it belongs. */
@Component({
  selector: 'app-basics-card',
  imports: [CategoryNamePipe, FieldProblem, NumberField, StrayCode, UnitLabelPipe],
  templateUrl: './basics-card.html',
  styleUrls: ['./card.css', './basics-card.css'],
})
export class BasicsCard {
  /** Null while they load. */
  readonly categories = input.required<readonly Category[] | null>();

  private readonly config = inject(ClientConfigService);
  private readonly currency = inject(CurrencyService);

  protected readonly t = injectTexts(productFormTexts);
  protected readonly form = inject(ProductForm);
  protected readonly draft = this.form.draft;
  protected readonly isService = computed(() => isService(this.draft()));
  protected readonly isShort = computed(() => isShortForm(this.draft()));
  protected readonly units = computed(() => baseUnitsFor(this.draft()));
  protected readonly isCurrencyLocked = computed(() => isCurrencyLocked(this.draft()));
  protected readonly showsDuration = computed(
    () => this.isService() && this.config.isFeatureEnabled('appointments'),
  );
  protected readonly offersWeighing = computed(
    () => this.form.offersBarcodes() && !this.isService() && this.config.isFeatureEnabled('scaleBarcodes'),
  );
  protected readonly offersCurrencies = computed(() => this.config.isFeatureEnabled('multiCurrencyPricing'));
  protected readonly baseCurrency = computed(() => this.currency.getBaseCurrency());
  protected readonly currencies = computed(() =>
    this.currency.getShopCurrencies().filter(code => code !== this.baseCurrency()),
  );

  protected readonly openedAdvanced = signal(false);
  protected readonly showsAdvanced = computed(
    () => this.openedAdvanced() || this.draft().weighed || !!this.draft().pricingCurrency,
  );
}
