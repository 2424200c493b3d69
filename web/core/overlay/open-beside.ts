import {
  type OverlayRef,
  createFlexibleConnectedPositionStrategy,
  createOverlayRef,
  createRepositionScrollStrategy,
} from '@angular/cdk/overlay';
import { type Injector } from '@angular/core';

const GAP = 4;
const MARGIN = 8;

/**
 * A floating panel under an element, or above it where there is more room. In a low window, a panel without a `width`
 * stands beside its button if it can: if it covered the button, a second press, meant to close it, would press something
 * in the panel.
 */
export function openBeside(
  injector: Injector,
  origin: HTMLElement,
  align: 'start' | 'end',
  width?: number,
): OverlayRef {
  const other = align === 'start' ? 'end' : 'start';
  const place = (x: 'start' | 'end', below: boolean) =>
    ({
      originX: x,
      originY: below ? 'bottom' : 'top',
      overlayX: x,
      overlayY: below ? 'top' : 'bottom',
      offsetY: below ? GAP : -GAP,
    }) as const;
  const atSide = (side: 'start' | 'end') =>
    ({
      originX: side,
      originY: 'center',
      overlayX: side === 'start' ? 'end' : 'start',
      overlayY: 'center',
    }) as const;
  return createOverlayRef(injector, {
    direction: document.documentElement.dir === 'rtl' ? 'rtl' : 'ltr',
    minWidth: width,
    maxWidth: `calc(100vw - ${2 * MARGIN}px)`,
    scrollStrategy: createRepositionScrollStrategy(injector),
    positionStrategy: createFlexibleConnectedPositionStrategy(injector, origin)
      .withFlexibleDimensions(false)
      .withPush(true)
      .withViewportMargin(MARGIN)
      .withPositions([
        ...[place(align, true), place(align, false), place(other, true), place(other, false)],
        ...(width ? [] : [atSide(align), atSide(other)]),
      ]),
  });
}
