import { DestroyRef, ElementRef, effect, inject, signal } from '@angular/core';
import { HelpService } from './help-service.ts';
import { overlap } from './spotlight.ts';

const MOVING = [0, 400, 1500];
const OF_THE_TILL = '.touch :is(a, button, input, select, textarea, output, .opn-total-value)';

/** Keeps the assistant out of the way of whoever sells. */
export class Place {
  /** There is no room beside the till's buttons. */
  readonly isTaken = signal(false);
  private readonly isAtTill = signal(false);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private timers: ReturnType<typeof setTimeout>[] = [];
  private frame = 0;

  constructor() {
    const { isOpen, url } = inject(HelpService);
    const settle = () => this.settle();
    const soon = () => {
      this.frame ||= requestAnimationFrame(() => {
        this.frame = 0;
        this.update();
      });
    };
    effect(() => {
      url();
      isOpen();
      this.settle();
    });
    effect(() => markPage(isOpen() && this.isAtTill()));
    const content = new ResizeObserver(soon);
    content.observe(document.getElementById('page')!);
    addEventListener('sarvo:order-panel-changed', settle);
    addEventListener('resize', soon);
    addEventListener('scroll', soon, { capture: true, passive: true });
    inject(DestroyRef).onDestroy(() => {
      this.timers.forEach(clearTimeout);
      cancelAnimationFrame(this.frame);
      content.disconnect();
      markPage(false);
      removeEventListener('sarvo:order-panel-changed', settle);
      removeEventListener('resize', soon);
      removeEventListener('scroll', soon, { capture: true });
    });
  }

  /** Pages and panels take a moment until they stand where they stay. */
  settle(): void {
    this.timers.forEach(clearTimeout);
    this.timers = MOVING.map(delay => setTimeout(() => this.update(), delay));
  }

  private update(): void {
    this.isAtTill.set(!!document.querySelector('#page .touch'));
    const launcher = this.host.querySelector('.launcher');
    if (!launcher) return;
    this.host.style.setProperty('--shift', `${this.shift()}px`);
    this.host.style.setProperty('--lift', '0px');
    this.host.style.setProperty('--lift', `${liftOver(launcher)}px`);
    this.isTaken.set([...this.host.querySelectorAll('.launcher, .hint')].some(coversTill));
  }

  /** How far inward the order panel pushes what stands in the corner. */
  private shift(): number {
    const panel = document.querySelector('app-order-panel .opn-panel')?.getBoundingClientRect();
    if (!panel?.width || innerWidth <= 900) return 0;
    const gap = parseFloat(getComputedStyle(this.host).getPropertyValue('--gap'));
    const isRtl = document.documentElement.dir === 'rtl';
    const space = isRtl ? panel.left : innerWidth - panel.right;
    if (space > 200) return 0;
    const farSide = isRtl ? panel.right : innerWidth - panel.left;
    return Math.max(0, Math.round(farSide + 12 - gap));
  }
}

/** The frame gives the open card a place of its own. */
const markPage = (isBesideTill: boolean) =>
  void document.documentElement.classList.toggle('help-beside-till', isBesideTill);

/** The phone's camera button stands in the same corner. */
function liftOver(launcher: Element): number {
  const camera = [...document.querySelectorAll('app-camera-button.phone button')]
    .map(button => button.getBoundingClientRect())
    .find(({ width }) => width > 0);
  const own = launcher.getBoundingClientRect();
  if (!camera || camera.top > own.bottom + 12 || camera.bottom < own.top - 12) return 0;
  return Math.max(0, Math.round(own.bottom - camera.top + 12));
}

const coversTill = (element: Element): boolean =>
  [...document.querySelectorAll(OF_THE_TILL)].some(control => overlap(control, element));
