import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, output } from '@angular/core';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { type HelpArticle, type HelpTarget } from './article.ts';
import { HelpAnswer } from './help-answer.ts';
import { HelpCatalogue } from './help-catalogue.ts';
import { HelpService } from './help-service.ts';
import { assistantTexts } from './texts.ts';

/** What was asked and answered so far, and what one could ask. */
@Component({
  selector: 'app-help-chat',
  imports: [HelpAnswer, NgTemplateOutlet],
  template: `
    @if (messages()[0]?.kind !== 'welcome') {
      <div class="bubble">
        <strong>{{ t('helpGreetingTitle') }}</strong>
        <p>{{ t('helpGreetingBody') }}</p>
      </div>
    }
    @for (message of messages(); track $index) {
      @switch (message.kind) {
        @case ('user') {
          <p class="bubble asked">{{ message.text }}</p>
        }
        @case ('welcome') {
          <div class="bubble">
            <strong>{{ t('helpWelcomeTitle') }}</strong>
            <p>{{ t(isGym ? 'helpWelcomeGym' : 'helpWelcomeBody') }}</p>
          </div>
        }
        @case ('answer') {
          @if (catalogue.article(message.articleId); as article) {
            <app-help-answer class="bubble" [article]="article" (shown)="shown.emit($event)" />
            @if ($index === lastAnswer()) {
              <ng-container
                *ngTemplateOutlet="
                  questions;
                  context: { title: 'helpRelated', articles: catalogue.related(article) }
                "
              />
            }
          }
        }
        @case ('choices') {
          <div class="bubble">
            <p>{{ t('helpDidYouMean') }}</p>
            @for (id of message.articleIds; track id) {
              @if (catalogue.article(id); as article) {
                <button type="button" class="question" (click)="picked.emit(article)">
                  {{ catalogue.text(article).q }}
                </button>
              }
            }
          </div>
        }
        @case ('notFound') {
          <div class="bubble">
            <p>{{ t('helpNotFound') }}</p>
            <button type="button" class="link" (click)="browse.emit()">{{ t('helpBrowseAll') }}</button>
          </div>
        }
      }
    }
    @if (!messages().length) {
      <ng-container
        *ngTemplateOutlet="questions; context: { title: 'helpSuggested', articles: help.suggestions() }"
      />
      <button type="button" class="link" (click)="browse.emit()">{{ t('helpBrowseAll') }}</button>
    }
    <ng-template #questions let-title="title" let-articles="articles">
      @if (articles.length) {
        <section>
          <h3 class="small muted">{{ t(title) }}</h3>
          @for (article of articles; track article.id) {
            <button type="button" class="question" (click)="picked.emit(article)">
              {{ catalogue.text(article).q }}
            </button>
          }
        </section>
      }
    </ng-template>
  `,
  styleUrl: './help-chat.css',
})
export class HelpChat {
  readonly browse = output();
  readonly picked = output<HelpArticle>();
  readonly shown = output<HelpTarget>();

  protected readonly help = inject(HelpService);
  protected readonly catalogue = inject(HelpCatalogue);
  protected readonly t = injectTexts(assistantTexts);
  protected readonly isGym = inject(ClientConfigService).isGym();
  protected readonly messages = this.help.messages;

  protected readonly lastAnswer = computed(() =>
    this.messages().findLastIndex(({ kind }) => kind === 'answer'),
  );
}
