import { Component, computed, inject, input, output } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { type HelpArticle, type HelpTarget } from './article.ts';
import { HelpCatalogue } from './help-catalogue.ts';
import { NamedButtons } from './named-buttons.ts';
import { assistantTexts } from './texts.ts';

/** An article's steps, with the buttons that lead to them. */
@Component({
  selector: 'app-help-answer',
  imports: [Icon, NamedButtons],
  template: `
    <ol>
      @for (step of steps(); track $index) {
        <li>
          <app-named-buttons [text]="step.text" />
          @if (step.target; as target) {
            <button type="button" class="button small" (click)="shown.emit(target)">
              <svg icon="eye"></svg>{{ t('helpShowMe') }}
            </button>
          }
        </li>
      }
    </ol>
    @if (text().tip; as tip) {
      <p class="small tip"><svg icon="lightbulb"></svg><app-named-buttons [text]="tip" /></p>
    }
    @if (isPartlyBarred()) {
      <p class="small tip"><svg icon="lock"></svg>{{ t('helpBarred') }}</p>
    }
    @if (target(); as target) {
      <button type="button" class="button primary block" (click)="shown.emit(target)">
        <svg icon="eye"></svg>{{ t('helpShowMe') }}
      </button>
    }
  `,
  styles: `
    ol {
      display: grid;
      gap: var(--space-2);
      margin: 0;
      padding-inline-start: 1.4em;
      list-style: decimal;
    }

    li .button {
      display: flex;
      margin-block-start: var(--space-1);
    }

    .tip {
      display: flex;
      gap: var(--space-2);
      margin-block-start: var(--space-3);
      color: var(--ink-muted);
    }

    .tip > svg {
      flex: none;
      margin-block-start: 0.2em;
      color: var(--warning);
    }

    .block {
      margin-block-start: var(--space-3);
    }
  `,
})
export class HelpAnswer {
  readonly article = input.required<HelpArticle>();
  readonly shown = output<HelpTarget>();

  private readonly catalogue = inject(HelpCatalogue);
  protected readonly t = injectTexts(assistantTexts);
  protected readonly text = computed(() => this.catalogue.text(this.article()));
  protected readonly steps = computed(() => this.catalogue.steps(this.article()));
  protected readonly isPartlyBarred = computed(() => this.steps().some(({ isBarred }) => isBarred));
  /** The one place to point at, where the steps have none of their own. */
  protected readonly target = computed((): HelpTarget | null => {
    const { route, highlight, stepLinks } = this.article();
    return route && !stepLinks?.length && this.catalogue.mayOpen(route) ? { route, highlight } : null;
  });
}
