/** Starts the screens again on the route they show. Nothing else reloads the page. */
export function reloadApp(): void {
  const page = new URL('index.html', document.baseURI);
  // Naming the page that is already open would only move within it.
  if (page.pathname === location.pathname) location.reload();
  else location.href = page.href + location.hash;
}
