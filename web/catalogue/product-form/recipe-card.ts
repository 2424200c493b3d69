import { DecimalPipe } from '@angular/common';
import { Component, ElementRef, computed, inject } from '@angular/core';
import { type IngredientProduct } from '../../../domain/records/product.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { Icon } from '../../core/ui/icon.ts';
import { NumberField } from '../../core/ui/number-field.ts';
import { UnitLabelPipe } from '../../core/ui/unit-label.ts';
import { ProductPicker } from '../shared/product-picker.ts';
import { ProductForm } from './product-form.ts';
import { type RecipeRow, emptyRow, recipeUnits, withAmount, withIngredient, withUnit } from './recipe.ts';
import { productFormTexts } from './texts.ts';

/** What the product is made of. */
@Component({
  selector: 'app-recipe-card',
  imports: [DecimalPipe, FieldProblem, Icon, NumberField, ProductPicker, UnitLabelPipe],
  templateUrl: './recipe-card.html',
  styleUrls: ['./card.css', './recipe-card.css'],
})
export class RecipeCard {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly t = injectTexts(productFormTexts);
  protected readonly form = inject(ProductForm);
  protected readonly draft = this.form.draft;

  protected readonly offered = computed(() => [...(this.form.ingredients()?.values() ?? [])]);
  protected readonly used = computed(
    () => new Set(this.draft().ingredients.map(({ ingredientProductId }) => ingredientProductId ?? 0)),
  );
  protected readonly rows = computed(() =>
    this.draft().ingredients.map(row => {
      const ingredient = this.form.ingredients()?.get(row.ingredientProductId ?? 0);
      const units = recipeUnits(ingredient?.baseUnit);
      return { ...row, ingredient, units, unit: row.unit ?? units[0] };
    }),
  );

  protected readonly describe = ({ name, recipe }: IngredientProduct): string =>
    recipe ? `${name} (${this.t('productTypeRecipe')})` : name;

  protected choose(at: number, { id }: IngredientProduct): void {
    this.changeRow(at, row => withIngredient(row, id));
    this.focus(`amount-${at}`);
  }

  protected type(at: number, amount: number | null): void {
    this.changeRow(at, row => withAmount(row, this.baseUnitOf(row), amount));
  }

  protected chooseUnit(at: number, unit: string): void {
    this.changeRow(at, row => withUnit(row, this.baseUnitOf(row), unit));
  }

  protected add(): void {
    const { ingredients } = this.draft();
    this.form.set({ ingredients: [...ingredients, emptyRow] });
    this.focus(`ingredient-${ingredients.length}`);
  }

  protected remove(at: number): void {
    this.form.set({ ingredients: this.draft().ingredients.toSpliced(at, 1) });
  }

  private changeRow(at: number, change: (row: RecipeRow) => RecipeRow): void {
    const ingredients = this.draft().ingredients.map((row, index) => (index === at ? change(row) : row));
    this.form.set({ ingredients });
  }

  private baseUnitOf({ ingredientProductId }: RecipeRow): string | undefined {
    return this.form.ingredients()?.get(ingredientProductId ?? 0)?.baseUnit;
  }

  /** After the field has been drawn. */
  private focus(field: string): void {
    setTimeout(() => this.element.querySelector<HTMLElement>(`[data-field="${field}"] input`)?.focus());
  }
}
