/** Prints through a window of its own and the browser's print dialog; false when no window may open. */
export function printInBrowser(markup: string): boolean {
  const popup = window.open('', '', 'width=480,height=640');
  if (!popup) return false;
  popup.document.write(markup);
  popup.document.close();
  popup.focus();
  // The pictures in it are drawn by then.
  setTimeout(() => {
    popup.print();
    popup.close();
  }, 400);
  return true;
}
