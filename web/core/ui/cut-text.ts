import { Component, computed, input } from '@angular/core';

/**
 * A message in one line. Where there is no room for all of it, the longest part of it, mostly a name, loses its end, not its
 * beginning, in whichever language it is.
 */
@Component({
  selector: 'app-cut-text',
  template: `
    @for (part of parts(); track $index) {
      <span [class.truncate]="part === longest()">{{ part }}</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: 0;
      min-inline-size: 0;
      white-space: pre;
    }
    span {
      unicode-bidi: plaintext;
    }
    .truncate {
      min-inline-size: 0;
    }
  `,
})
export class CutText {
  readonly text = input.required<string>();

  /** Names and amounts that `t` sets apart, and what stands around them. */
  protected readonly parts = computed(() => this.text().split(/\u2068([^\u2069]*)\u2069/));
  protected readonly longest = computed(() =>
    this.parts().reduce((longest, part) => (part.length > longest.length ? part : longest)),
  );
}
