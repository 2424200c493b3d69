import { Component, inject } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Dialog } from '../../core/ui/dialog.ts';
import { updateTexts } from './texts.ts';
import { UpdateCenter } from './update-center.ts';

/** What the next version brings, and what the running one has brought. */
@Component({
  selector: 'app-whats-new',
  imports: [Dialog],
  templateUrl: './whats-new-dialog.html',
  styleUrl: './whats-new-dialog.css',
})
export class WhatsNewDialog {
  protected readonly center = inject(UpdateCenter);
  protected readonly t = injectTexts(updateTexts);

  protected close(): void {
    this.center.isWhatsNewOpen.set(false);
  }
}
