import { Component, computed, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { isBarcode } from '../../../domain/barcodes.ts';
import { ProductService } from '../../api/product-service.ts';
import { errorText } from '../../core/http/api-error.ts';
import { ApiService } from '../../core/http/api-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { FieldProblem } from '../../core/ui/field-problem.ts';
import { Icon } from '../../core/ui/icon.ts';
import { latest } from '../../core/ui/latest.ts';
import { CodeField } from '../shared/code-field.ts';
import { ProductForm } from './product-form.ts';
import { productFormTexts } from './texts.ts';

const PREVIEW_AFTER = 450;

/** The code of the product, or of one of its larger units. */
@Component({
  selector: 'app-barcode-field',
  imports: [CodeField, FieldProblem, Icon],
  templateUrl: './barcode-field.html',
  styleUrls: ['./card.css', './barcode-field.css'],
})
export class BarcodeField {
  /** The unit's place; the code of the first one is the product's own. */
  readonly at = input.required<number>();

  private readonly api = inject(ApiService);
  private readonly products = inject(ProductService);
  private readonly newest = latest();

  protected readonly t = injectTexts(productFormTexts);
  protected readonly form = inject(ProductForm);
  protected readonly draft = this.form.draft;
  protected readonly id = computed(() => (this.at() ? `pm-pkg-barcode-${this.at()}` : 'pm-barcode-input'));
  protected readonly isPlu = computed(() => !this.at() && this.draft().weighed);
  protected readonly code = computed(() => {
    const { barcode, levels } = this.draft();
    return this.at() ? (levels[this.at()]?.barcode ?? '') : barcode;
  });
  /** Why no code was made; forgotten as soon as there is one. */
  private readonly failure = linkedSignal({ source: this.code, computation: () => '' });
  protected readonly refusal = computed(() => this.failure() || (this.at() ? '' : this.form.barcodeError()));
  protected readonly generating = signal(false);
  protected readonly preview = signal<string | null>(null);

  constructor() {
    effect(onCleanup => {
      const code = this.at() || this.isPlu() || !isBarcode(this.code()) ? '' : this.code();
      this.preview.set(null);
      if (!code) return;
      const isTyped = document.activeElement?.id === this.id();
      const timer = setTimeout(() => this.loadPreview(code), isTyped ? PREVIEW_AFTER : 0);
      onCleanup(() => clearTimeout(timer));
    });
  }

  protected generate(): void {
    const { categoryId, name, barcode, levels } = this.draft();
    const at = this.at();
    const others = [barcode, ...levels.map(level => level.barcode).filter((_, index) => index !== at)];
    const request = {
      categoryId,
      brandHint: (at ? levels[at]!.name : name) || undefined,
      alreadyUsed: others.filter(Boolean),
    };
    this.failure.set('');
    this.generating.set(true);
    this.products.generateSku(request).subscribe({
      next: ({ sku }) => {
        this.generating.set(false);
        this.form.setBarcode(at, sku, 'INTERNAL');
      },
      error: error => {
        this.generating.set(false);
        this.failure.set(errorText(error, this.t('codeNotGenerated')));
      },
    });
  }

  private loadPreview(code: string): void {
    const path = `/barcode/code128?content=${encodeURIComponent(code)}&width=280&height=70`;
    this.newest(this.api.getBlob(path)).subscribe({
      next: async image => {
        const picture = await image.text();
        if (code === this.code()) this.preview.set(`data:image/svg+xml,${encodeURIComponent(picture)}`);
      },
      error: () => {},
    });
  }
}
