import { Component, input, output } from '@angular/core';

interface NameChange {
  name?: string;
  selected: boolean;
}

/** A suggestion that can be left out, or be given another name. Its two fields stand in the owner's row. */
@Component({
  selector: 'app-suggested-name',
  template: `
    <input
      type="checkbox"
      [attr.aria-label]="name() || label()"
      [checked]="selected()"
      (change)="changed.emit({ selected: !selected() })"
    />
    <!-- Whoever renames it wants to have it. -->
    <input
      #field
      class="name"
      maxlength="100"
      autocomplete="off"
      [class.dropped]="!selected()"
      [attr.aria-label]="label()"
      [placeholder]="label()"
      [disabled]="locked()"
      [value]="name()"
      (input)="changed.emit({ name: field.value, selected: true })"
    />
  `,
  styles: `
    :host {
      display: contents;
    }
    .name {
      flex: 1;
      grid-column: var(--name-column, auto);
      font-weight: 500;
    }
    /* Calm until somebody wants to change it. */
    .name:not(:hover, :focus, :placeholder-shown) {
      border-color: transparent;
    }
    .dropped {
      color: var(--ink-muted);
      text-decoration: line-through;
    }
  `,
})
export class SuggestedName {
  readonly name = input.required<string>();
  readonly selected = input.required<boolean>();
  /** What such a name is called. */
  readonly label = input.required<string>();
  /** It exists already; only what stands beside it can be changed. */
  readonly locked = input(false);
  readonly changed = output<NameChange>();
}
