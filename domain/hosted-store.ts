/** The domain under which online stores are hosted; a build of the hosted product sets its own. */
export const SUFFIX = '.sarvo.example';

const label = /^[a-z\d](?:[a-z\d-]{0,30}[a-z\d])?$/i;

/** The address of an online store's backend, or null for any other host. */
export function deriveApiHost(host: string): string | null {
  const name = host.toLowerCase().replace(/\.$/, '');
  const store = name.endsWith(SUFFIX) ? name.slice(0, -SUFFIX.length) : '';
  return label.test(store) ? `https://${store}-api${SUFFIX}` : null;
}
