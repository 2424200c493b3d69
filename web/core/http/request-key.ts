/** A new `idempotencyKey`: it works on pages without https, too. */
export const newRequestKey = (): string =>
  Array.from(crypto.getRandomValues(new Uint32Array(4)), part => part.toString(36)).join('-');

/**
 * Keeps the key of a request that may have to be sent again because its answer got lost. Another request gets another
 * key: `post(path, request, { idempotencyKey: this.key.of(request) })`. Its shift may be followed by the next one meanwhile,
 * and its rate by a new one, which the backend refuses if it has recorded the request.
 */
export class LastingKey {
  private last = { request: '', key: '' };

  of(request: object): string {
    const text = JSON.stringify({ ...request, shiftId: undefined, currencyRate: undefined });
    if (text !== this.last.request) this.last = { request: text, key: newRequestKey() };
    return this.last.key;
  }
}
