import { Component, input } from '@angular/core';
import { Spinner } from '../../../core/ui/spinner.ts';
import { type OwnerResolution } from './owner-resolution.ts';

/** Asks whose movement it is. What stands between the tags is offered before the partners. */
@Component({
  selector: 'app-owner-choice',
  imports: [Spinner],
  template: `
    @if (owners().loading()) {
      <app-spinner />
    } @else {
      <div>
        <h3>{{ question() }}</h3>
        <p class="muted">{{ hint() }}</p>
      </div>
      <ng-content />
      @for (partner of owners().partners(); track partner.id) {
        <button type="button" class="button" (click)="owners().owner.set(partner)">
          <bdi class="truncate">{{ partner.name }}</bdi>
          <span class="num muted">{{ partner.ownershipPercentage }}%</span>
        </button>
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-3);
    }
    .button {
      justify-content: space-between;
      min-block-size: 3rem;
    }
  `,
})
export class OwnerChoice {
  readonly owners = input.required<OwnerResolution>();
  readonly question = input.required<string>();
  readonly hint = input.required<string>();
}
