-- The last movement after which a party owed nothing and was owed nothing: what it owes in which currency counts from there.
ALTER TABLE clients ADD COLUMN even_since INTEGER NOT NULL DEFAULT 0;
UPDATE clients SET even_since = last
FROM (SELECT client_id AS party, max(id) AS last
      FROM (SELECT id, client_id, sum(value) OVER (PARTITION BY client_id ORDER BY id) AS balance FROM party_moves
            WHERE client_id IS NOT NULL)
      WHERE abs(balance) < 0.005 GROUP BY client_id)
WHERE party = clients.id;
ALTER TABLE suppliers ADD COLUMN even_since INTEGER NOT NULL DEFAULT 0;
UPDATE suppliers SET even_since = last
FROM (SELECT supplier_id AS party, max(id) AS last
      FROM (SELECT id, supplier_id, sum(value) OVER (PARTITION BY supplier_id ORDER BY id) AS balance FROM party_moves
            WHERE supplier_id IS NOT NULL)
      WHERE abs(balance) < 0.005 GROUP BY supplier_id)
WHERE party = suppliers.id;
