import { Component, signal } from '@angular/core';
import { injectTexts } from '../i18n/translation-service.ts';
import { Icon } from './icon.ts';
import { uiTexts } from './texts.ts';

/** Works in the desktop window, too: that is the same browser. */
@Component({
  selector: 'app-fullscreen-toggle',
  imports: [Icon],
  template: `
    <button
      type="button"
      class="button quiet icon"
      [title]="name()"
      [attr.aria-label]="name()"
      (click)="toggle()"
    >
      @if (isFull()) {
        <svg icon="minimize"></svg>
      } @else {
        <svg icon="maximize"></svg>
      }
    </button>
  `,
  host: { '(document:fullscreenchange)': 'isFull.set(isFullNow())' },
})
export class FullscreenToggleWidget {
  protected readonly isFull = signal(this.isFullNow());
  private readonly t = injectTexts(uiTexts);

  protected name(): string {
    return this.t(this.isFull() ? 'exitFullscreen' : 'enterFullscreen');
  }

  protected isFullNow(): boolean {
    return !!document.fullscreenElement;
  }

  protected async toggle(): Promise<void> {
    if (this.isFull()) await document.exitFullscreen();
    else await document.documentElement.requestFullscreen();
  }
}
