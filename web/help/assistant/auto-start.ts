import { DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { forkJoin } from 'rxjs';
import { isProtectedCategory } from '../../../domain/records/category.ts';
import { CategoryService } from '../../api/category-service.ts';
import { ProductService } from '../../api/product-service.ts';
import { localStore } from '../../core/local-store.ts';
import { OverlayStack } from '../../core/overlay/overlay-stack.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { HelpService } from './help-service.ts';

const KEY = 'sv_help_autostart';
const DONE = 'done';
const FIRST_CHECK = 2000;
const CHECK_EVERY = 500;
const IN_VIEW_FOR = 1500;
const GIVE_UP_AFTER = 15 * 60_000;
const PAGE = 5;

/** Without a store there is nothing that could end it. */
function isDone(): boolean {
  try {
    return localStorage.getItem(KEY) === DONE;
  } catch {
    return true;
  }
}

/** Opens the first steps by itself, once, for whoever set up a shop that is still empty. */
export class AutoStart {
  private readonly categories = inject(CategoryService);
  private readonly destroyed = inject(DestroyRef);
  private readonly help = inject(HelpService);
  private readonly overlays = inject(OverlayStack);
  private readonly products = inject(ProductService);
  private readonly deadline = Date.now() + GIVE_UP_AFTER;
  private timer?: ReturnType<typeof setTimeout>;
  private inViewSince = 0;
  private hasOpened = false;

  readonly isPending = inject(PermissionsService).isAdmin() && !isDone();

  constructor() {
    if (this.isPending) this.checkIn(FIRST_CHECK);
    this.destroyed.onDestroy(() => clearTimeout(this.timer));
  }

  /** Once the user has closed what opened by itself, that was it. */
  panelClosed(): void {
    if (this.hasOpened) settle();
    this.hasOpened = false;
  }

  private checkIn(delay: number): void {
    this.timer = setTimeout(() => this.check(), delay);
  }

  private check(): void {
    const now = Date.now();
    if (now > this.deadline || isDone()) return;
    if (this.help.isOpen()) return settle();
    if (!this.isContentInView()) this.inViewSince = 0;
    else if (!this.inViewSince) this.inViewSince = now;
    else if (now - this.inViewSince >= IN_VIEW_FOR) return this.openIfEmpty();
    this.checkIn(CHECK_EVERY);
  }

  private isContentInView(): boolean {
    const middle = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
    return !this.overlays.isOpen() && !!middle?.closest('#page');
  }

  private openIfEmpty(): void {
    forkJoin([this.categories.getAll(), this.products.getProducts(0, PAGE)])
      .pipe(takeUntilDestroyed(this.destroyed))
      .subscribe({
        next: ([categories, { content, totalElements }]) => {
          const hasOwn =
            categories.some(category => !isProtectedCategory(category)) ||
            content.some(({ system }) => !system) ||
            totalElements > content.length;
          if (hasOwn) return settle();
          if (this.help.isOpen() || isDone()) return;
          this.hasOpened = true;
          this.help.openStartGuide();
        },
        // The next start tries again.
        error: () => {},
      });
  }
}

const settle = (): void => void localStore.write(KEY, DONE);
