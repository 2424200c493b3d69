import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';

/** Which screens this build has: nothing leads to another. */
@Injectable({ providedIn: 'root' })
export class Pages {
  private readonly addresses = new Set(inject(Router).config.map(({ path }) => `/${path}`));

  has(address: string): boolean {
    return this.addresses.has(address);
  }
}
