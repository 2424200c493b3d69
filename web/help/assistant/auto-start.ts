import { effect, inject } from '@angular/core';
import { forkJoin, of, switchMap, timer } from 'rxjs';
import { isProtectedCategory } from '../../../domain/records/category.ts';
import { CategoryService } from '../../api/category-service.ts';
import { ProductService } from '../../api/product-service.ts';
import { SubscriptionService } from '../../api/subscription-service.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { localStore } from '../../core/local-store.ts';
import { OverlayStack } from '../../core/overlay/overlay-stack.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { HelpService } from './help-service.ts';

const KEY = 'sv_help_autostart';
const DONE = 'done';
/** Dialogs of the first start follow each other; between two of them the page is seen for a moment. */
const UNCOVERED_FOR = 3500;
const PAGE = 5;

/** Without a store there is nothing that could end it. */
const isDone = (): boolean => localStore.text(KEY) === DONE || !localStore.hasRoom();

const settle = (): void => void localStore.write(KEY, DONE);

/**
 * Opens the first steps by itself, once, for whoever set up a shop that is still empty: when no dialog covers the page any
 * more. Answers false where that is out of the question.
 */
export function offerFirstSteps(): boolean {
  const categories = inject(CategoryService);
  const help = inject(HelpService);
  const overlays = inject(OverlayStack);
  const products = inject(ProductService);
  const subscriptions = inject(SubscriptionService);
  const isGym = inject(ClientConfigService).isGym();
  if (!inject(PermissionsService).isAdmin() || isDone()) return false;

  effect(onCleanup => {
    if (isDone()) return;
    if (help.isOpen()) return settle();
    if (overlays.isOpen()) return;
    const opening = timer(UNCOVERED_FOR)
      .pipe(
        switchMap(() =>
          forkJoin([
            categories.getAll(),
            products.getProducts(0, PAGE),
            isGym ? subscriptions.plans() : of([]),
          ]),
        ),
      )
      .subscribe({
        next: ([categories, { content, totalElements }, plans]) => {
          const hasOwn =
            categories.some(category => !isProtectedCategory(category)) ||
            content.some(({ system }) => !system) ||
            totalElements > content.length ||
            plans.length > 0;
          if (hasOwn) settle();
          else if (!isDone()) help.openStartGuide();
        },
        // The next start tries again.
        error: () => {},
      });
    onCleanup(() => opening.unsubscribe());
  });
  return true;
}
