/** The longest that a hand takes between the two presses of a double one, and the furthest that it moves. */
const WITHIN = 350;
const NEAR = 24;

interface Press {
  at: MouseEvent;
  control: Element;
}

const controlOf = (target: EventTarget | null): Element | null =>
  target instanceof Element ? (target.closest('button, a, label, [role=option]') ?? target) : null;

const dialogOf = (control: Element) => control.closest('[role=dialog]');

/**
 * The next line's cross, which moved up where one was just pressed, is as good as the same. As long as the line of the first
 * one stands, though, another line only slid under the finger.
 */
const isSameKind = (one: Element, other: Element): boolean =>
  (one === other && !one.hasAttribute('data-asks')) ||
  (!one.isConnected &&
    one.className === other.className &&
    one.textContent === other.textContent &&
    dialogOf(one) === dialogOf(other));

/** Some systems count presses that lie further apart as one double press, and Android counts a finger's one by one. */
function isSecondOf(first: MouseEvent, press: MouseEvent): boolean {
  const isFast = press.timeStamp - first.timeStamp < WITHIN;
  const isNear = Math.hypot(press.clientX - first.clientX, press.clientY - first.clientY) < NEAR;
  const isFinger = (press as PointerEvent).pointerType === 'touch';
  return isNear && (press.detail > 1 || (isFinger && isFast));
}

/**
 * The second press of a double one counts only on what the first one hit. Otherwise it presses whatever came under the
 * finger meanwhile: the button that pays a bill just opened, or a drink on a table's new order. Nor does it
 * answer a button that asks before it acts (`data-asks`).
 */
export function ignoreStrayPresses(): void {
  let first: Press | null = null;
  const look = (press: MouseEvent) => {
    const control = controlOf(press.target);
    // Keys and scripts press, too, and a label presses its field.
    if (!press.detail || !control || press.timeStamp === first?.at.timeStamp) return;
    if (first && isSecondOf(first.at, press) && !isSameKind(first.control, control)) {
      press.preventDefault();
      press.stopImmediatePropagation();
      // A third one in a row is as stray.
      first.at = press;
    } else first = { at: press, control };
  };
  addEventListener('click', look, { capture: true });
}
