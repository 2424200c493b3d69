import { Directive, inject } from '@angular/core';
import { PermissionsService } from './permissions-service.ts';

/** Only for who knows what goods cost; others get no costs from the server either. */
@Directive({ selector: '[appCost]', host: { '[hidden]': '!permissions.seesCosts()' } })
export class CostOnly {
  protected readonly permissions = inject(PermissionsService);
}
