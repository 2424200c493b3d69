-- What each day moved, kept beside the rows it follows from, so that a year's figures don't read a year's documents.
-- The triggers below are their only writers; `books/proof.ts` compares them with the rows. A migration that rebuilds
-- one of these tables has to write its triggers again.
CREATE TABLE account_days (
  day TEXT NOT NULL,
  account TEXT NOT NULL,
  -- Closing a year moves its result without being any.
  closing INTEGER NOT NULL,
  amount REAL NOT NULL,
  PRIMARY KEY (day, account, closing)
) WITHOUT ROWID;
CREATE TABLE cash_days (
  day TEXT NOT NULL,
  currency TEXT NOT NULL,
  drawer TEXT NOT NULL,
  amount REAL NOT NULL,
  value REAL NOT NULL,
  PRIMARY KEY (day, currency, drawer)
) WITHOUT ROWID;
-- Sold, less what came back. By product first: adding up a period needs no sorting then.
CREATE TABLE product_days (
  product_id INTEGER NOT NULL,
  day TEXT NOT NULL,
  quantity REAL NOT NULL,
  revenue REAL NOT NULL,
  cost REAL NOT NULL,
  PRIMARY KEY (product_id, day)
) WITHOUT ROWID;

-- The business day that the books count a sale or return on; none before it is posted.
ALTER TABLE sales ADD COLUMN day TEXT;
UPDATE sales SET day = (SELECT business_date FROM postings
                        WHERE source_type = sales.type AND source_id = sales.id ORDER BY id LIMIT 1);
CREATE INDEX sales_day ON sales (day, type, status, settlement_discount);

INSERT INTO account_days
  SELECT business_date, account, source_type = 'PERIOD_CLOSE' AS closing, round(sum(amount), 6)
  FROM postings p JOIN posting_lines l ON l.posting_id = p.id GROUP BY 1, 2, 3;
INSERT INTO cash_days
  SELECT business_date, currency, drawer, round(sum(amount_native), 6), round(sum(value), 6)
  FROM postings p JOIN cash_moves m ON m.posting_id = p.id GROUP BY 1, 2, 3;
INSERT INTO product_days
  SELECT product_id, day, round(sum(iif(type = 'SALE', quantity, -quantity)), 6),
         round(sum(iif(type = 'SALE', charged, -charged)), 6), round(sum(iif(type = 'SALE', cost, -cost)), 6)
  FROM sales s JOIN sale_lines l ON l.sale_id = s.id WHERE day IS NOT NULL GROUP BY 1, 2;

CREATE TRIGGER posting_lines_added AFTER INSERT ON posting_lines BEGIN
  INSERT INTO account_days
    SELECT business_date, new.account, source_type = 'PERIOD_CLOSE', new.amount FROM postings WHERE id = new.posting_id
    ON CONFLICT DO UPDATE SET amount = round(amount + excluded.amount, 6);
END;
CREATE TRIGGER posting_lines_removed AFTER DELETE ON posting_lines BEGIN
  INSERT INTO account_days
    SELECT business_date, old.account, source_type = 'PERIOD_CLOSE', -old.amount FROM postings WHERE id = old.posting_id
    ON CONFLICT DO UPDATE SET amount = round(amount + excluded.amount, 6);
END;
CREATE TRIGGER cash_moves_added AFTER INSERT ON cash_moves BEGIN
  INSERT INTO cash_days
    SELECT business_date, new.currency, new.drawer, new.amount_native, new.value FROM postings WHERE id = new.posting_id
    ON CONFLICT DO UPDATE SET amount = round(amount + excluded.amount, 6), value = round(value + excluded.value, 6);
END;

CREATE TRIGGER sales_posted AFTER INSERT ON postings WHEN new.source_type IN ('SALE', 'RETURN') BEGIN
  UPDATE sales SET day = new.business_date WHERE id = new.source_id AND day IS NULL;
END;
CREATE TRIGGER postings_moved AFTER UPDATE OF business_date ON postings WHEN new.business_date <> old.business_date BEGIN
  INSERT INTO account_days
    SELECT day, account, new.source_type = 'PERIOD_CLOSE', sign * amount
    FROM posting_lines, (SELECT old.business_date AS day, -1 AS sign UNION ALL SELECT new.business_date, 1)
    WHERE posting_id = new.id
    ON CONFLICT DO UPDATE SET amount = round(amount + excluded.amount, 6);
  INSERT INTO cash_days
    SELECT day, currency, drawer, sign * amount_native, sign * value
    FROM cash_moves, (SELECT old.business_date AS day, -1 AS sign UNION ALL SELECT new.business_date, 1)
    WHERE posting_id = new.id
    ON CONFLICT DO UPDATE SET amount = round(amount + excluded.amount, 6), value = round(value + excluded.value, 6);
  UPDATE sales SET day = new.business_date WHERE id = new.source_id AND type = new.source_type;
END;
CREATE TRIGGER sales_moved AFTER UPDATE OF day ON sales WHEN new.day IS NOT old.day BEGIN
  INSERT INTO product_days
    SELECT product_id, moved.day, sign * quantity, sign * charged, sign * cost
    FROM sale_lines, (SELECT old.day AS day, iif(new.type = 'SALE', -1, 1) AS sign
                      UNION ALL SELECT new.day, iif(new.type = 'SALE', 1, -1)) moved
    WHERE sale_id = new.id AND moved.day IS NOT NULL
    ON CONFLICT DO UPDATE SET quantity = round(quantity + excluded.quantity, 6),
      revenue = round(revenue + excluded.revenue, 6), cost = round(cost + excluded.cost, 6);
END;
CREATE TRIGGER sale_lines_added AFTER INSERT ON sale_lines BEGIN
  INSERT INTO product_days
    SELECT new.product_id, day, sign * new.quantity, sign * new.charged, sign * new.cost
    FROM (SELECT day, iif(type = 'SALE', 1, -1) AS sign FROM sales WHERE id = new.sale_id) WHERE day IS NOT NULL
    ON CONFLICT DO UPDATE SET quantity = round(quantity + excluded.quantity, 6),
      revenue = round(revenue + excluded.revenue, 6), cost = round(cost + excluded.cost, 6);
END;
CREATE TRIGGER sale_lines_changed AFTER UPDATE OF quantity, charged, cost ON sale_lines BEGIN
  INSERT INTO product_days
    SELECT new.product_id, day, sign * (new.quantity - old.quantity), sign * (new.charged - old.charged),
           sign * (new.cost - old.cost)
    FROM (SELECT day, iif(type = 'SALE', 1, -1) AS sign FROM sales WHERE id = new.sale_id) WHERE day IS NOT NULL
    ON CONFLICT DO UPDATE SET quantity = round(quantity + excluded.quantity, 6),
      revenue = round(revenue + excluded.revenue, 6), cost = round(cost + excluded.cost, 6);
END;
