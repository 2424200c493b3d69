import { Component, input, output } from '@angular/core';
import type { Shareholder } from '../../../../domain/records/shareholders.ts';

/** Asks which partner a movement belongs to. What stands inside it is offered before the partners. */
@Component({
  selector: 'app-partner-picker',
  template: `
    <div>
      <h3>{{ heading() }}</h3>
      <p class="muted">{{ hint() }}</p>
    </div>
    <ng-content />
    @for (partner of partners(); track partner.id) {
      <button type="button" class="button" (click)="picked.emit(partner)">
        <bdi class="truncate">{{ partner.name }}</bdi>
        <span class="num muted">{{ partner.ownershipPercentage }}%</span>
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-3);
    }
    h3,
    p {
      margin: 0;
    }
    .button {
      justify-content: space-between;
      min-block-size: 3rem;
    }
  `,
})
export class PartnerPicker {
  readonly heading = input.required<string>();
  readonly hint = input.required<string>();
  readonly partners = input.required<readonly Shareholder[]>();
  readonly picked = output<Shareholder>();
}
