/** Tells the page that a field has a new value, as a browser does after a user has changed it. */
export function tellOfChange(field: HTMLInputElement | HTMLSelectElement): void {
  for (const event of ['input', 'change']) field.dispatchEvent(new Event(event, { bubbles: true }));
}
