/**
 * For a field that gets the focus: selects its text, so that typing replaces it. A press would undo that if the field
 * got the focus by itself, so the first press selects the text again, unless something was typed.
 */
export function selectText(field: HTMLInputElement): void {
  const text = field.value;
  const keep = (press: Event) => {
    if (field.value !== text) return;
    press.preventDefault();
    field.select();
  };
  field.select();
  field.addEventListener('mouseup', keep, { once: true });
}
