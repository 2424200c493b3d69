/**
 * For a field that gets the focus: selects its text, so that typing replaces it. A mouse would undo that if the field got
 * the focus by itself, so its first press selects the text again, unless something was typed. A finger's press doesn't
 * undo it, and the next one has to set the cursor.
 */
export function selectText(field: HTMLInputElement): void {
  const text = field.value;
  const keep = (press: Event) => {
    if (field.value !== text) return;
    press.preventDefault();
    field.select();
  };
  const onPress = ({ pointerType }: PointerEvent) => {
    if (pointerType === 'mouse') field.addEventListener('mouseup', keep, { once: true });
  };
  field.select();
  field.addEventListener('pointerup', onPress, { once: true });
}
