import {
  Component,
  type ElementRef,
  computed,
  effect,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { LucideRefreshCw, LucideScanBarcode } from '@lucide/angular';
import { catchError, finalize, of } from 'rxjs';
import { latinDigits } from '../../../domain/digits.ts';
import { ApiService } from '../../core/http/api-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { latest } from '../../core/ui/latest.ts';
import { BarcodeScannerService } from '../../devices/shared/barcode-scanner-service.ts';
import { CameraScannerService } from '../../devices/shared/camera-scanner-service.ts';
import { ProductService } from '../shared/product-service.ts';
import { isBarcode } from './problems.ts';
import { ProductForm } from './product-form.ts';
import { productFormTexts } from './texts.ts';

const PREVIEW_AFTER = 450;

/** The code of the product, or of one of its larger units. */
@Component({
  selector: 'app-barcode-field',
  imports: [LucideRefreshCw, LucideScanBarcode],
  templateUrl: './barcode-field.html',
  styleUrls: ['./card.css', './barcode-field.css'],
})
export class BarcodeField {
  /** The unit's place; the code of the first one is the product's own. */
  readonly at = input.required<number>();

  private readonly api = inject(ApiService);
  private readonly products = inject(ProductService);
  private readonly scanner = inject(BarcodeScannerService);
  private readonly camera = inject(CameraScannerService);
  private readonly newest = latest();
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  protected readonly t = injectTexts(productFormTexts);
  protected readonly form = inject(ProductForm);
  protected readonly draft = this.form.draft;
  protected readonly isPlu = computed(() => !this.at() && this.draft().weighed);
  protected readonly code = computed(() => {
    const { barcode, levels } = this.draft();
    return this.at() ? (levels[this.at()]?.barcode ?? '') : barcode;
  });
  protected readonly fault = computed(() => {
    const refused = this.at() ? '' : this.form.barcodeError();
    return refused || (isBarcode(this.code()) ? '' : this.t('barcodeInvalidChars'));
  });
  protected readonly generating = signal(false);
  protected readonly preview = signal<string | null>(null);

  constructor() {
    effect(onCleanup => {
      const code = this.at() || this.isPlu() || !isBarcode(this.code()) ? '' : this.code();
      this.preview.set(null);
      if (!code) return;
      const isTyped = this.field().nativeElement === document.activeElement;
      const timer = setTimeout(() => this.loadPreview(code), isTyped ? PREVIEW_AFTER : 0);
      onCleanup(() => clearTimeout(timer));
    });
  }

  /** Arabic digits become the ones that scanners read; the caret stays behind the same digit. */
  protected type(field: HTMLInputElement): void {
    const code = latinDigits(field.value);
    if (code !== field.value) {
      const caret = field.selectionStart;
      field.value = code;
      field.setSelectionRange(caret, caret);
    }
    this.write(code);
  }

  /** A scanner types into the field like a keyboard, in the letters of whatever language is on. */
  protected finish(field: HTMLInputElement): void {
    const code = this.scanner.codeBehind(field.value);
    if (!code) return;
    this.write(code);
    if (!this.at()) this.form.set({ barcodeType: 'MANUFACTURER' });
  }

  /** With the camera where there is one, else with a scanner that types into the field. */
  protected scan(): void {
    if (this.camera.available) return this.form.cameraFor.set(this.at());
    this.field().nativeElement.focus();
    this.field().nativeElement.select();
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
    this.generating.set(true);
    this.products
      .generateSku(request)
      .pipe(
        catchError(() => of(null)),
        finalize(() => this.generating.set(false)),
      )
      .subscribe(answer => {
        if (!answer) return;
        this.write(answer.sku);
        if (!at) this.form.set({ barcodeType: 'INTERNAL' });
      });
  }

  private write(barcode: string): void {
    if (this.at()) return this.form.setLevel(this.at(), { barcode });
    this.form.set({ barcode });
    this.form.barcodeError.set('');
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
