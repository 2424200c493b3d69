import {
  DestroyRef,
  Directive,
  ElementRef,
  Injector,
  afterNextRender,
  effect,
  inject,
  input,
  output,
} from '@angular/core';
import { parseAmount } from '../../../domain/digits.ts';

/** Longer than a scanner takes from key to key: what it types here by mistake is gone before it is told. */
const TOLD_AFTER = 100;

const written = (value: number | null): string =>
  value === null ? '' : value.toLocaleString('en-US', { maximumFractionDigits: 6 });

/**
 * A field for one number: `<input [appNumber]="price()" (typed)="changePrice($event)" />`. What the owner makes of the
 * number typed shows at once. Entering the field selects its text, so that typing replaces it.
 */
@Directive({
  selector: 'input[appNumber]',
  host: {
    class: 'num',
    inputmode: 'decimal',
    autocomplete: 'off',
    '(focus)': 'element.select()',
    '(input)': 'wait()',
    '(keydown)': 'onKey($event)',
    '(blur)': 'tell(); write()',
  },
})
export class NumberField {
  readonly value = input.required<number | null>({ alias: 'appNumber' });
  readonly typed = output<number | null>();

  protected readonly element = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    effect(() => this.follow(this.value()));
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
  }

  /** Every key that types nothing may lead on to something that needs the number. */
  protected onKey({ key }: KeyboardEvent): void {
    if (key.length > 1) this.tell();
  }

  protected wait(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.tell(), TOLD_AFTER);
  }

  protected tell(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const typed = parseAmount(this.element.value);
    if (typed === this.value()) return;
    this.typed.emit(typed);
    // The owner may have kept the value it had.
    afterNextRender(() => this.follow(this.value()), { injector: this.injector });
  }

  protected write(): void {
    this.element.value = written(this.value());
  }

  /** Leaves the text alone while it is typed, and as long as it says the same: "1." is on its way to "1.5". */
  private follow(value: number | null): void {
    if (!this.timer && parseAmount(this.element.value) !== value) this.write();
  }
}
