import { Component, computed, input, model } from '@angular/core';
import { injectTexts } from '../i18n/translation-service.ts';
import { Icon } from './icon.ts';
import { uiTexts } from './texts.ts';

const MOST_BUTTONS = 5;

/** Pages are counted from 0. Shows nothing for a single page. */
@Component({
  selector: 'app-pager',
  imports: [Icon],
  template: `
    @if (pages() > 1) {
      <nav class="buttons" [attr.aria-label]="t('pages')">
        <button class="button quiet" [disabled]="disabled() || page() <= 0" (click)="page.set(page() - 1)">
          <svg icon="chevronLeft" class="flip"></svg> <span>{{ t('previous') }}</span>
        </button>
        @for (index of shown(); track index) {
          <button
            class="button quiet number"
            [attr.aria-current]="index === page() ? 'page' : null"
            [disabled]="disabled()"
            (click)="page.set(index)"
          >
            {{ index + 1 }}
          </button>
        }
        <button
          class="button quiet"
          [disabled]="disabled() || page() >= pages() - 1"
          (click)="page.set(page() + 1)"
        >
          <span>{{ t('next') }}</span> <svg icon="chevronRight" class="flip"></svg>
        </button>
      </nav>
    }
  `,
  styles: `
    nav {
      justify-content: center;
      gap: var(--space-1);
    }
    .number {
      min-inline-size: var(--control);
      padding: 0 var(--space-1);
    }
    @media (width <= 43.75em) {
      .button {
        padding-inline: var(--space-2);
      }
      span {
        position: absolute;
        clip-path: inset(50%);
      }
    }
    [aria-current] {
      background: var(--accent-soft);
      color: var(--accent);
    }
  `,
})
export class Pager {
  readonly page = model.required<number>();
  readonly pages = input.required<number>();
  readonly disabled = input(false);

  protected readonly t = injectTexts(uiTexts);
  protected readonly shown = computed(() => {
    const end = Math.min(this.pages(), Math.max(0, this.page() - 2) + MOST_BUTTONS);
    const start = Math.max(0, end - MOST_BUTTONS);
    return Array.from({ length: end - start }, (_, index) => start + index);
  });
}
