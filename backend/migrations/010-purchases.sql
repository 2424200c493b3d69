-- Settled like sales, in columns of the same names, so that one set of rules serves both.
CREATE TABLE purchases (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  type TEXT NOT NULL CHECK (type IN ('PURCHASE', 'RETURN')),
  -- A return that undoes a cancelled purchase.
  reversal INTEGER NOT NULL DEFAULT 0,
  original_id INTEGER REFERENCES purchases,
  status TEXT NOT NULL DEFAULT 'RECEIVED' CHECK (status IN ('RECEIVED', 'CANCELLED')),
  at TEXT NOT NULL,
  created_at TEXT NOT NULL,
  supplier_id INTEGER REFERENCES suppliers,
  supplier_name TEXT,
  currency TEXT NOT NULL,
  rate REAL NOT NULL,
  subtotal REAL NOT NULL,
  discount_type TEXT NOT NULL DEFAULT 'NONE',
  discount_value REAL NOT NULL DEFAULT 0,
  discount REAL NOT NULL DEFAULT 0,
  rounding REAL NOT NULL DEFAULT 0,
  total REAL NOT NULL,
  total_native REAL NOT NULL,
  -- Paid together with it.
  counter REAL NOT NULL DEFAULT 0,
  counter_native REAL NOT NULL DEFAULT 0,
  credit REAL NOT NULL DEFAULT 0,
  linked REAL NOT NULL DEFAULT 0,
  written_off REAL NOT NULL DEFAULT 0,
  fx_settled REAL NOT NULL DEFAULT 0,
  returned REAL NOT NULL DEFAULT 0,
  returned_debt REAL NOT NULL DEFAULT 0,
  refunded REAL NOT NULL DEFAULT 0,
  refunded_native REAL NOT NULL DEFAULT 0,
  revalued REAL NOT NULL DEFAULT 0,
  balance_before REAL,
  balance_after REAL,
  notes TEXT,
  reason TEXT,
  shift_id INTEGER REFERENCES shifts,
  user_id INTEGER NOT NULL REFERENCES users,
  revisions INTEGER NOT NULL DEFAULT 0,
  revised_at TEXT,
  paid REAL AS (round(counter + credit + linked + written_off + fx_settled, 6)),
  remaining REAL AS (
    CASE WHEN type = 'PURCHASE' AND status = 'RECEIVED' AND supplier_id IS NOT NULL
      THEN round(max(0, total - paid - returned_debt), 6) ELSE 0 END),
  payment_status TEXT AS (
    CASE WHEN remaining <= 0.01 THEN 'PAID' WHEN paid > 0 THEN 'PARTIAL' ELSE 'UNPAID' END)
);
CREATE INDEX purchases_at ON purchases (at);
CREATE INDEX purchases_listed ON purchases (at) WHERE NOT reversal;
CREATE INDEX purchases_supplier ON purchases (supplier_id, at) WHERE supplier_id IS NOT NULL;
CREATE INDEX purchases_open ON purchases (supplier_id, currency, rate, remaining) WHERE remaining > 0;
CREATE INDEX purchases_original ON purchases (original_id) WHERE original_id IS NOT NULL;

CREATE TABLE purchase_lines (
  id INTEGER PRIMARY KEY,
  purchase_id INTEGER NOT NULL REFERENCES purchases,
  original_line_id INTEGER REFERENCES purchase_lines,
  -- Without a product the line is free text and moves no stock.
  product_id INTEGER REFERENCES products,
  product_name TEXT,
  custom_name TEXT,
  packaging_id INTEGER REFERENCES packagings,
  packaging_name TEXT,
  barcode TEXT,
  factor REAL NOT NULL DEFAULT 1,
  base_unit TEXT,
  quantity REAL NOT NULL,
  -- Of one packaging: in the base currency, and in the product's pricing currency.
  cost REAL NOT NULL,
  cost_native REAL,
  total REAL NOT NULL,
  -- The line's share of what the purchase charged.
  charged REAL NOT NULL,
  -- With its share of discount and extra costs: of one packaging, and of the whole line.
  landed REAL,
  landed_total REAL NOT NULL DEFAULT 0,
  expiry_date TEXT,
  CHECK (product_id IS NOT NULL OR custom_name IS NOT NULL)
);
CREATE INDEX purchase_lines_purchase ON purchase_lines (purchase_id);
CREATE INDEX purchase_lines_product ON purchase_lines (product_id, purchase_id) WHERE product_id IS NOT NULL;
CREATE INDEX purchase_lines_original ON purchase_lines (original_line_id) WHERE original_line_id IS NOT NULL;

-- Columns that waited for these tables, and are still empty, get their references.
DROP INDEX payments_purchase;
ALTER TABLE payments DROP COLUMN purchase_id;
ALTER TABLE payments ADD COLUMN purchase_id INTEGER REFERENCES purchases;
CREATE INDEX payments_purchase ON payments (purchase_id) WHERE purchase_id IS NOT NULL;
ALTER TABLE adjustments DROP COLUMN purchase_id;
ALTER TABLE adjustments ADD COLUMN purchase_id INTEGER REFERENCES purchases;
CREATE INDEX adjustments_purchase ON adjustments (purchase_id) WHERE purchase_id IS NOT NULL;
DROP INDEX expenses_purchase;
ALTER TABLE expenses DROP COLUMN purchase_id;
ALTER TABLE expenses ADD COLUMN purchase_id INTEGER REFERENCES purchases;
CREATE INDEX expenses_purchase ON expenses (purchase_id) WHERE purchase_id IS NOT NULL;
DROP INDEX stock_moves_purchase_line;
ALTER TABLE stock_moves DROP COLUMN purchase_line_id;
ALTER TABLE stock_moves ADD COLUMN purchase_line_id INTEGER REFERENCES purchase_lines;
CREATE INDEX stock_moves_purchase_line ON stock_moves (purchase_line_id) WHERE purchase_line_id IS NOT NULL;
