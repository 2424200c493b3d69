/* global document, MutationObserver, setTimeout, loadingView */
// Runs before the screens: covers them with the loading view until they have painted.
{
  const cover = document.createElement('sarvo-cover');
  cover.attachShadow({ mode: 'open' }).innerHTML = loadingView;
  cover.shadowRoot.querySelector('.loading').dataset.phase = 'interface';
  new MutationObserver((_changes, observer) => {
    if (!document.documentElement) return;
    observer.disconnect();
    document.documentElement.append(cover);
  }).observe(document, { childList: true });
  setTimeout(() => cover.remove(), 12_000);
}
