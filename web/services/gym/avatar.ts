import { Component, computed, input } from '@angular/core';

/** One or two letters for a name. */
export function initials(name: string | null): string {
  const [first, second] = (name ?? '').trim().split(/\s+/);
  if (!first) return '?';
  return second ? [...first][0]! + [...second][0]! : [...first].slice(0, 2).join('');
}

/** The same name has the same colour everywhere. */
export const nameHue = (name: string | null): number =>
  [...(name ?? '')].reduce((hue, letter) => (hue * 31 + letter.charCodeAt(0)) % 360, 0);

/** A member's initials; the name itself stands beside it. */
@Component({
  selector: 'app-avatar',
  template: '{{ letters() }}',
  styles: `
    :host {
      display: inline-grid;
      flex: none;
      place-items: center;
      inline-size: 2.25rem;
      block-size: 2.25rem;
      border-radius: 50%;
      background: hsl(var(--hue) 60% 92%);
      color: hsl(var(--hue) 45% 30%);
      font-size: var(--text-sm);
      font-weight: 600;
    }
    :host(.large) {
      inline-size: 3.5rem;
      block-size: 3.5rem;
      font-size: var(--text-lg);
    }
  `,
  host: { 'aria-hidden': 'true', '[style.--hue]': 'hue()' },
})
export class Avatar {
  readonly name = input.required<string>();

  protected readonly letters = computed(() => initials(this.name()));
  protected readonly hue = computed(() => nameHue(this.name()));
}
