/** Starts the screens again on the route they show. Nothing else reloads the page. */
export function reloadApp(): void {
  const page = new URL('index.html', document.baseURI);
  // Naming the page that is already open would only move within it.
  if (page.pathname === location.pathname) location.reload();
  else location.href = page.href + location.hash;
}

/**
 * For whoever couldn't load a part of the screens: an update may have replaced them, and what wasn't loaded by then can't be
 * had any more. Then they start again, on `url` if it is given, and the answer is true.
 */
export async function reloadIfReplaced(url?: string): Promise<boolean> {
  if (!(await areScreensReplaced())) return false;
  if (url) history.replaceState(null, '', `#${url}`);
  reloadApp();
  return true;
}

async function areScreensReplaced(): Promise<boolean> {
  const main = document.querySelector('script[src*="main"]')?.getAttribute('src');
  if (!main) return false;
  try {
    const page = await fetch(new URL('index.html', document.baseURI), { cache: 'no-store' });
    return page.ok && !(await page.text()).includes(main);
  } catch {
    return false;
  }
}
