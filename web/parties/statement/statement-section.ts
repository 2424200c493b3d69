import { Component, ElementRef, inject, input, signal } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { statementTexts } from './texts.ts';

/** A part of the statement that can be folded. What is marked `tools` stands in its head. */
@Component({
  selector: 'app-statement-section',
  imports: [Icon],
  template: `
    <header>
      <h2>{{ heading() }}</h2>
      <div class="tools muted small"><ng-content select="[tools]" /></div>
      <button
        type="button"
        class="button quiet icon no-print"
        [title]="t('stmtToggleSection')"
        [attr.aria-label]="t('stmtToggleSection') + ': ' + heading()"
        [attr.aria-expanded]="!isFolded()"
        (click)="isFolded.set(!isFolded())"
      >
        <svg icon="chevronDown" [class.turned]="!isFolded()"></svg>
      </button>
    </header>
    @if (!isFolded()) {
      <ng-content />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-3);
      scroll-margin-block-start: calc(var(--top-bar, 4rem) + 4.5rem);
    }
    header {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-1) var(--space-3);
    }
    h2 {
      font-size: var(--text-lg);
    }
    .tools {
      display: flex;
      flex: 1;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-1) var(--space-4);
    }
    @media (width <= 43.75em) {
      h2 {
        flex: 1;
      }
      .tools {
        flex-basis: 100%;
        order: 1;
      }
    }
    svg {
      transition: rotate var(--quick);
    }
    .turned {
      rotate: 180deg;
    }
  `,
})
export class StatementSection {
  readonly heading = input.required<string>();
  readonly isFolded = signal(false);
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly t = injectTexts(statementTexts);
}
