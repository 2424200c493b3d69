import { DecimalPipe } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { Icon } from '../../core/ui/icon.ts';
import { MoneyInputWidget } from '../../core/ui/money-input.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { Popover } from '../../core/ui/popover.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { ORDINARY } from '../shared/price-change.ts';
import { BarcodeField } from './barcode-field.ts';
import {
  isCostLocked,
  isRecipeMode,
  isService,
  isShortForm,
  offersOpeningStock,
  showsCost,
} from './draft.ts';
import {
  derivedPrice,
  isFollowingBase,
  levelCost,
  priceAtMargin,
  withDefaultLevel,
  withDerivedPrice,
  withLevelCost,
  withPrice,
  withoutLevel,
} from './levels.ts';
import { ProductForm } from './product-form.ts';
import { productFormTexts } from './texts.ts';

/** One unit that the product is sold in, with its code, cost, prices and quantity. */
@Component({
  selector: 'app-level-box',
  imports: [
    BarcodeField,
    DecimalPipe,
    FieldProblem,
    FormsModule,
    Icon,
    MoneyInputWidget,
    NumberField,
    Popover,
    UnitLabelPipe,
  ],
  templateUrl: './level-box.html',
  styleUrls: ['./card.css', './level-box.css'],
  host: { '[class.base]': '!at()', '[class.plain]': 'isShort()' },
})
export class LevelBox {
  readonly at = input.required<number>();
  /** Something that was asked for can't be done; the text says why. */
  readonly failed = output<string>();

  protected readonly t = injectTexts(productFormTexts);
  protected readonly form = inject(ProductForm);
  protected readonly draft = this.form.draft;
  protected readonly ordinary = ORDINARY;

  protected readonly level = computed(() => this.draft().levels[this.at()]!);
  protected readonly isShort = computed(() => isShortForm(this.draft()));
  protected readonly isService = computed(() => isService(this.draft()));
  protected readonly isRecipe = computed(() => isRecipeMode(this.draft()));
  protected readonly showsCost = computed(() => !this.isService() && showsCost(this.draft()));
  protected readonly isCostLocked = computed(() => this.showsCost() && isCostLocked(this.draft()));
  protected readonly canEditCost = computed(() => !this.isRecipe() && !this.isCostLocked());
  protected readonly cost = computed(() => {
    if (this.at()) return levelCost(this.level(), this.form.cost());
    return this.isRecipe() ? this.form.cost() : this.draft().costPrice;
  });
  protected readonly lists = computed(() =>
    this.form.showsOtherLists() ? this.form.lists() : this.form.lists().slice(0, 1),
  );
  protected readonly isFollowing = computed(() => isFollowingBase(this.draft().levels, this.at()));
  protected readonly canFollow = computed(
    () => !this.isFollowing() && derivedPrice(this.draft().levels, this.at()) !== null,
  );
  /** A stored product tells its stock in the base unit only. */
  protected readonly offersOpening = computed(
    () => offersOpeningStock(this.draft()) && (!this.at() || !this.draft().product),
  );

  protected typeCost(cost: number | null): void {
    if (this.at()) this.form.change(draft => withLevelCost(draft, this.at(), cost));
    else this.form.set({ costPrice: cost });
  }

  protected typePrice(list: number, price: number | null): void {
    this.form.change(draft => withPrice(draft, this.at(), list, price));
  }

  /** A price left empty is worked out from the base unit's. */
  protected leavePrice(list: number): void {
    if (list === ORDINARY && this.level().prices[ORDINARY] == null) this.follow();
  }

  protected follow(): void {
    this.form.change(draft => withDerivedPrice(draft, this.at()));
  }

  protected applyMargin(): void {
    const percent = this.form.margin();
    if (percent === null) return;
    const price = priceAtMargin(this.level(), this.form.cost(), percent);
    if (price === null) this.failed.emit(this.t('marginNeedsCost'));
    else this.typePrice(ORDINARY, price);
  }

  protected makeDefault(): void {
    this.form.change(draft => withDefaultLevel(draft, this.at()));
  }

  protected remove(): void {
    this.form.change(draft => withoutLevel(draft, this.at()));
  }
}
