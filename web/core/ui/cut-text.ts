import { Component, computed, input } from '@angular/core';

/**
 * A text in one line. A name in the other language stands in a box of its own: where there is no room for all of it, its
 * end is cut, not its beginning.
 */
@Component({
  selector: 'app-cut-text',
  template: `
    @if (parts(); as parts) {
      <span>{{ parts[1] }}</span><span class="truncate">{{ parts[2] }}</span
      ><span>{{ parts[3] }}</span>
    } @else {
      <span class="truncate">{{ text() }}</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: 0;
      min-inline-size: 0;
      white-space: pre;
    }
    .truncate {
      min-inline-size: 0;
    }
  `,
})
export class CutText {
  readonly text = input.required<string>();

  /** What `t` sets apart is in the other language. */
  protected readonly parts = computed(() => /^([^\u2068]*)\u2068([^\u2069]*)\u2069(.*)$/s.exec(this.text()));
}
