-- What a document got of money that was paid before there was one: it goes back to the account, not out of the drawer.
ALTER TABLE payments ADD COLUMN advance INTEGER NOT NULL DEFAULT 0;
UPDATE payments SET advance = 1
WHERE created_at < (SELECT created_at FROM sales WHERE id = sale_id)
   OR created_at < (SELECT created_at FROM purchases WHERE id = purchase_id);

-- Credit that went back with returned goods is no longer counted as used.
UPDATE sales SET credit = round(credit - b.back, 6), returned_debt = round(returned_debt + b.back, 6)
FROM (SELECT id, min(credit, round(returned - returned_debt - refunded - (
        SELECT abs(coalesce(sum(amount), 0)) FROM sales r
        JOIN postings p ON p.source_type = 'RETURN' AND p.source_id = r.id
        JOIN posting_lines l ON l.posting_id = p.id AND l.account = '5400'
        WHERE r.original_id = d.id), 6)) AS back
      FROM sales d WHERE type = 'SALE' AND status = 'ACTIVE' AND credit > 0 AND returned > 0) b
WHERE b.id = sales.id AND b.back > 0;
UPDATE purchases SET credit = round(credit - b.back, 6), returned_debt = round(returned_debt + b.back, 6)
FROM (SELECT id, min(credit, round(returned - returned_debt - refunded - (
        SELECT abs(coalesce(sum(amount), 0)) FROM purchases r
        JOIN postings p ON p.source_type = 'PURCHASE_RETURN' AND p.source_id = r.id
        JOIN posting_lines l ON l.posting_id = p.id AND l.account = '5450'
        WHERE r.original_id = d.id), 6)) AS back
      FROM purchases d WHERE type = 'PURCHASE' AND status = 'RECEIVED' AND credit > 0 AND returned > 0) b
WHERE b.id = purchases.id AND b.back > 0;

-- Money on account closes what is open beside it, the oldest first. Where a document was revalued, that has to be booked,
-- so it waits for the next movement of the account.
UPDATE sales SET credit = round(credit + min(o.remaining, o.free - o.older), 6)
FROM (SELECT id, remaining,
        sum(remaining) OVER (PARTITION BY client_id ORDER BY at, id ROWS UNBOUNDED PRECEDING) - remaining AS older,
        sum(remaining) OVER (PARTITION BY client_id) - balance AS free
      FROM sales JOIN (SELECT client_id AS party, sum(value) AS balance FROM party_moves GROUP BY client_id) ON party = client_id
      WHERE remaining > 0
        AND client_id NOT IN (SELECT client_id FROM sales WHERE revalued <> 0 AND client_id IS NOT NULL)) o
WHERE o.id = sales.id AND round(o.free - o.older, 6) > 0;
UPDATE purchases SET credit = round(credit + min(o.remaining, o.free - o.older), 6)
FROM (SELECT id, remaining,
        sum(remaining) OVER (PARTITION BY supplier_id ORDER BY at, id ROWS UNBOUNDED PRECEDING) - remaining AS older,
        sum(remaining) OVER (PARTITION BY supplier_id) - balance AS free
      FROM purchases JOIN (SELECT supplier_id AS party, sum(value) AS balance FROM party_moves GROUP BY supplier_id) ON party = supplier_id
      WHERE remaining > 0
        AND supplier_id NOT IN (SELECT supplier_id FROM purchases WHERE revalued <> 0 AND supplier_id IS NOT NULL)) o
WHERE o.id = purchases.id AND round(o.free - o.older, 6) > 0;
