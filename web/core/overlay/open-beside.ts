import {
  type OverlayRef,
  createFlexibleConnectedPositionStrategy,
  createOverlayRef,
  createRepositionScrollStrategy,
} from '@angular/cdk/overlay';
import { type Injector } from '@angular/core';

const GAP = 4;
const MARGIN = 8;

/** A floating panel under an element, or above it where there is more room. */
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
  return createOverlayRef(injector, {
    direction: document.documentElement.dir === 'rtl' ? 'rtl' : 'ltr',
    minWidth: width,
    maxWidth: `calc(100vw - ${2 * MARGIN}px)`,
    scrollStrategy: createRepositionScrollStrategy(injector),
    positionStrategy: createFlexibleConnectedPositionStrategy(injector, origin)
      .withFlexibleDimensions(false)
      .withPush(true)
      .withViewportMargin(MARGIN)
      .withPositions([place(align, true), place(align, false), place(other, true), place(other, false)]),
  });
}
