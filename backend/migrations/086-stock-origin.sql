-- The posting that first moved the goods which a move corrects, takes back or undoes, as for cash; and what goes into the
-- value of a shelf: the shop's own units, what they are worth, and that in the currency they are priced in.
ALTER TABLE stock_moves ADD COLUMN origin INTEGER REFERENCES postings;
ALTER TABLE stock_moves ADD COLUMN own_units REAL NOT NULL DEFAULT 0;
ALTER TABLE stock_moves ADD COLUMN own_value REAL NOT NULL DEFAULT 0;
ALTER TABLE stock_moves ADD COLUMN own_cost REAL NOT NULL DEFAULT 0;
CREATE INDEX stock_moves_origin ON stock_moves (product_id) WHERE origin IS NOT NULL;
UPDATE stock_moves SET origin = first
FROM (SELECT p.id AS posting,
        CASE p.source_type
          WHEN 'RETURN' THEN (SELECT min(o.id) FROM sales s JOIN postings o ON o.source_type = 'SALE' AND o.source_id = s.original_id
                              WHERE s.id = p.source_id)
          WHEN 'PURCHASE_RETURN' THEN (SELECT min(o.id) FROM purchases s
                                       JOIN postings o ON o.source_type = 'PURCHASE' AND o.source_id = s.original_id
                                       WHERE s.id = p.source_id)
          WHEN 'STOCK_ADJUSTMENT' THEN p.reverses
          ELSE (SELECT min(o.id) FROM postings o WHERE o.source_type = p.source_type AND o.source_id = p.source_id)
        END AS first
      FROM postings p WHERE source_type IN ('SALE', 'RETURN', 'PURCHASE', 'PURCHASE_RETURN', 'STOCK_ADJUSTMENT'))
WHERE posting = posting_id AND first < posting_id;

-- Consigned goods that came back after their lot was settled are the shop's own.
UPDATE stock_moves SET own_value = value,
  own_units = round(quantity - consigned + coalesce((
    SELECT sum(c.quantity) FROM consignment_moves c
    JOIN consignment_items i ON i.id = c.item_id JOIN consignment_lots l ON l.id = i.lot_id
    WHERE c.stock_move_id = stock_moves.id AND c.quantity > 0 AND status = 'SETTLED'
      AND posting_id > (SELECT max(id) FROM postings WHERE source_type = 'CONSIGNMENT' AND source_id = l.id)), 0), 6);
UPDATE stock_moves SET own_value = book_value WHERE own_units <> round(quantity - consigned, 6);
UPDATE stock_moves SET own_cost = round(own_units * coalesce(unit_cost, 0), 6);
-- A revaluation says how many were on the shelf, and what these were worth from then on.
UPDATE stock_moves SET own_value = worth, own_cost = round(units, 6)
FROM (SELECT id AS move, sum(own_units) OVER shelf AS units, sum(book_value) OVER shelf AS worth
      FROM stock_moves WINDOW shelf AS (PARTITION BY product_id ORDER BY id))
WHERE move = id AND reason = 'COST_REVALUATION';
