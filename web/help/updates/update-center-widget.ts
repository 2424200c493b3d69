import { Component, computed, inject } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { Icon } from '../../core/ui/icon.ts';
import { updateTexts } from './texts.ts';
import { UpdateCenter } from './update-center.ts';
import { WhatsNewDialog } from './whats-new-dialog.ts';

/** The top bar's buttons for updates and news of the program. */
@Component({
  selector: 'app-update-center',
  imports: [Icon, WhatsNewDialog],
  templateUrl: './update-center-widget.html',
  styleUrl: './update-center-widget.css',
})
export class UpdateCenterWidget {
  protected readonly center = inject(UpdateCenter);
  protected readonly t = injectTexts(updateTexts);

  /** What stands beside the check's icon. */
  protected readonly checkLabel = computed(() => {
    const check = this.center.manualCheck();
    if (check.kind === 'upToDate') return this.t('upToDate');
    if (check.kind !== 'failed') return '';
    return this.t(check.reason === 'offline' ? 'updateCheckNoConnection' : 'updateCheckFailed');
  });
}
