import { DestroyRef, Directive, ElementRef, inject, output } from '@angular/core';
import { OverlayStack } from '../overlay/overlay-stack.ts';

/** For a panel that is no `app-dialog`: the phone's back button and Escape ask its owner to close it. */
@Directive({ selector: '[appBackDismiss]' })
export class BackDismissDirective {
  readonly backDismiss = output();

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const leave = inject(OverlayStack).add({ element, dismiss: () => this.backDismiss.emit() });
    inject(DestroyRef).onDestroy(leave);
  }
}
