-- The posting that first moved the money which a move corrects, gives back or undoes: the box is worth what it would be,
-- had that moved the right money at once.
ALTER TABLE cash_moves ADD COLUMN origin INTEGER REFERENCES postings;
CREATE INDEX cash_moves_origin ON cash_moves (origin) WHERE origin IS NOT NULL;
UPDATE cash_moves SET origin = first
FROM (SELECT p.id AS posting,
        CASE p.source_type
          WHEN 'RETURN' THEN (SELECT min(o.id) FROM sales s JOIN postings o ON o.source_type = 'SALE' AND o.source_id = s.original_id
                              WHERE s.id = p.source_id)
          WHEN 'PURCHASE_RETURN' THEN (SELECT min(o.id) FROM purchases s
                                       JOIN postings o ON o.source_type = 'PURCHASE' AND o.source_id = s.original_id
                                       WHERE s.id = p.source_id)
          WHEN 'PAYMENT_IN' THEN (SELECT posting_id FROM payments WHERE id = p.source_id)
          WHEN 'PAYMENT_OUT' THEN (SELECT posting_id FROM payments WHERE id = p.source_id)
          ELSE (SELECT min(o.id) FROM postings o WHERE o.source_type = p.source_type AND o.source_id = p.source_id)
        END AS first
      FROM postings p
      WHERE source_type IN ('SALE', 'RETURN', 'PURCHASE', 'PURCHASE_RETURN', 'PAYMENT_IN', 'PAYMENT_OUT', 'EXPENSE', 'SHAREHOLDER'))
WHERE posting = posting_id AND first < posting_id
  -- A refund of what was paid later than its document leaves the box when it is paid out.
  AND EXISTS (SELECT 1 FROM cash_moves m WHERE m.posting_id = first AND m.currency = cash_moves.currency);
