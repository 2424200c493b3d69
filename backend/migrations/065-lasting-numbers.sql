-- Tills remember these numbers: one that was given is never given again, also after its record was deleted or the shop
-- was restored. Only the declaration changes; the tables themselves stay as they are.
PRAGMA writable_schema = ON;
UPDATE sqlite_schema SET sql = replace(sql, 'id INTEGER PRIMARY KEY,', 'id INTEGER PRIMARY KEY AUTOINCREMENT,')
WHERE type = 'table' AND name IN ('categories', 'clients', 'packagings', 'price_lists', 'products', 'shifts',
  'stocktake_sessions', 'suppliers', 'users', 'workers');
PRAGMA writable_schema = RESET;
-- A row for each of them from the beginning on.
INSERT INTO sqlite_sequence (name, seq)
SELECT name, last FROM (
  SELECT 'categories' AS name, coalesce(max(id), 0) AS last FROM categories UNION ALL
  SELECT 'clients' AS name, coalesce(max(id), 0) AS last FROM clients UNION ALL
  SELECT 'packagings' AS name, coalesce(max(id), 0) AS last FROM packagings UNION ALL
  SELECT 'price_lists' AS name, coalesce(max(id), 0) AS last FROM price_lists UNION ALL
  SELECT 'products' AS name, coalesce(max(id), 0) AS last FROM products UNION ALL
  SELECT 'shifts' AS name, coalesce(max(id), 0) AS last FROM shifts UNION ALL
  SELECT 'stocktake_sessions' AS name, coalesce(max(id), 0) AS last FROM stocktake_sessions UNION ALL
  SELECT 'suppliers' AS name, coalesce(max(id), 0) AS last FROM suppliers UNION ALL
  SELECT 'users' AS name, coalesce(max(id), 0) AS last FROM users UNION ALL
  SELECT 'workers' AS name, coalesce(max(id), 0) AS last FROM workers UNION ALL
  SELECT 'sales' AS name, coalesce(max(id), 0) AS last FROM sales UNION ALL
  SELECT 'payments' AS name, coalesce(max(id), 0) AS last FROM payments UNION ALL
  SELECT 'purchases' AS name, coalesce(max(id), 0) AS last FROM purchases UNION ALL
  SELECT 'table_orders' AS name, coalesce(max(id), 0) AS last FROM table_orders UNION ALL
  SELECT 'table_order_lines' AS name, coalesce(max(id), 0) AS last FROM table_order_lines UNION ALL
  SELECT 'repair_tickets' AS name, coalesce(max(id), 0) AS last FROM repair_tickets)
WHERE name NOT IN (SELECT name FROM sqlite_sequence);

-- The last sale that the count of a closed shift knew of.
ALTER TABLE shifts ADD COLUMN last_sale INTEGER;
