/** A sale or purchase, as far as it tells whether it undoes another. */
export interface ReversibleDocument {
  id: number;
  type?: string | null;
  status?: string | null;
  originalSaleId?: number | null;
  originalPurchaseId?: number | null;
  originalSaleStatus?: string | null;
  originalPurchaseStatus?: string | null;
}

/** Where a return names the document it belongs to. */
export type OriginalKey = 'originalSaleId' | 'originalPurchaseId';

type Doc = ReversibleDocument | null | undefined;

export const isReturn = (doc: Doc): boolean => doc?.type === 'RETURN';

/** The return that a cancellation writes, unlike one of goods that came back. */
const isCancelReversal = (doc: Doc): boolean =>
  isReturn(doc) && [doc?.originalSaleStatus, doc?.originalPurchaseStatus].includes('CANCELLED');

/** A cancel reversal whose original stands in the same list. */
export const isPhantomReversal = (doc: Doc, list: readonly ReversibleDocument[], key: OriginalKey): boolean =>
  isCancelReversal(doc) && list.some(other => !isReturn(other) && other.id === doc?.[key]);

/** A cancelled document whose return stands in the same list. */
export const hasReversalInWindow = (
  doc: Doc,
  list: readonly ReversibleDocument[],
  key: OriginalKey,
): boolean => doc?.status === 'CANCELLED' && list.some(other => isReturn(other) && other[key] === doc.id);

/** Either half of a pair that cancels itself out within one list. */
export const isSameWindowCancelPair = (
  doc: Doc,
  list: readonly ReversibleDocument[],
  key: OriginalKey,
): boolean => hasReversalInWindow(doc, list, key) || isPhantomReversal(doc, list, key);
