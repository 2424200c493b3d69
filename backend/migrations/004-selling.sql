CREATE TABLE clients (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL,
  name_key TEXT NOT NULL,
  phone TEXT,
  address TEXT,
  price_list_id INTEGER REFERENCES price_lists,
  preferred_currency TEXT,
  written_off REAL NOT NULL DEFAULT 0,
  created_at TEXT NOT NULL,
  deleted_at TEXT
);
CREATE UNIQUE INDEX clients_name ON clients (name_key) WHERE deleted_at IS NULL;
CREATE UNIQUE INDEX clients_phone ON clients (phone) WHERE deleted_at IS NULL AND phone IS NOT NULL;

CREATE TABLE suppliers (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL,
  name_key TEXT NOT NULL,
  phone TEXT,
  address TEXT,
  notes TEXT,
  preferred_currency TEXT,
  created_at TEXT NOT NULL,
  deleted_at TEXT
);
CREATE UNIQUE INDEX suppliers_name ON suppliers (name_key) WHERE deleted_at IS NULL;
CREATE UNIQUE INDEX suppliers_phone ON suppliers (phone) WHERE deleted_at IS NULL AND phone IS NOT NULL;

CREATE TABLE shifts (
  id INTEGER PRIMARY KEY,
  user_id INTEGER NOT NULL REFERENCES users,
  status TEXT NOT NULL,
  opened_at TEXT NOT NULL,
  closed_at TEXT,
  starting_cash REAL NOT NULL,
  actual_cash REAL,
  notes TEXT
);
CREATE UNIQUE INDEX shifts_open ON shifts (user_id) WHERE status = 'OPEN';
CREATE INDEX shifts_opened ON shifts (opened_at);

CREATE TABLE workers (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL,
  name_key TEXT NOT NULL UNIQUE,
  service_rate REAL NOT NULL DEFAULT 0,
  goods_rate REAL NOT NULL DEFAULT 0,
  user_id INTEGER UNIQUE REFERENCES users,
  active INTEGER NOT NULL DEFAULT 1,
  days_off TEXT
);

CREATE TABLE sales (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  type TEXT NOT NULL CHECK (type IN ('SALE', 'RETURN')),
  -- A return that undoes a cancelled sale.
  reversal INTEGER NOT NULL DEFAULT 0,
  original_id INTEGER REFERENCES sales,
  status TEXT NOT NULL DEFAULT 'ACTIVE',
  at TEXT NOT NULL,
  created_at TEXT NOT NULL,
  client_id INTEGER REFERENCES clients,
  client_name TEXT,
  client_phone TEXT,
  currency TEXT NOT NULL,
  rate REAL NOT NULL,
  subtotal REAL NOT NULL,
  discount_type TEXT NOT NULL DEFAULT 'NONE',
  discount_value REAL NOT NULL DEFAULT 0,
  discount REAL NOT NULL DEFAULT 0,
  settlement_discount REAL NOT NULL DEFAULT 0,
  rounding REAL NOT NULL DEFAULT 0,
  total REAL NOT NULL,
  total_native REAL NOT NULL,
  counter REAL NOT NULL DEFAULT 0,
  counter_native REAL NOT NULL DEFAULT 0,
  credit REAL NOT NULL DEFAULT 0,
  -- What the payments linked to it settled, kept here so that open sales can be found without reading all payments.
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
  price_list_id INTEGER REFERENCES price_lists,
  notes TEXT,
  reason TEXT,
  shift_id INTEGER REFERENCES shifts,
  user_id INTEGER NOT NULL REFERENCES users,
  revisions INTEGER NOT NULL DEFAULT 0,
  revised_at TEXT,
  -- How far it is settled: whatever shows, filters or sums that reads these three.
  paid REAL AS (round(counter + credit + linked + written_off + fx_settled, 6)),
  remaining REAL AS (
    CASE WHEN type = 'SALE' AND status = 'ACTIVE' AND client_id IS NOT NULL
      THEN round(max(0, total - paid - returned_debt), 6) ELSE 0 END),
  payment_status TEXT AS (
    CASE WHEN remaining <= 0.01 THEN 'PAID' WHEN paid > 0 THEN 'PARTIAL' ELSE 'UNPAID' END)
);
CREATE INDEX sales_at ON sales (at);
-- What lists and searches read, without the reversals of cancelled sales.
CREATE INDEX sales_listed ON sales (at) WHERE NOT reversal;
CREATE INDEX sales_client ON sales (client_id, at) WHERE client_id IS NOT NULL;
CREATE INDEX sales_open ON sales (client_id, currency, rate, remaining) WHERE remaining > 0;
CREATE INDEX sales_original ON sales (original_id) WHERE original_id IS NOT NULL;

CREATE TABLE sale_lines (
  id INTEGER PRIMARY KEY,
  sale_id INTEGER NOT NULL REFERENCES sales,
  original_line_id INTEGER REFERENCES sale_lines,
  product_id INTEGER NOT NULL REFERENCES products,
  product_name TEXT NOT NULL,
  custom_name TEXT,
  packaging_id INTEGER REFERENCES packagings,
  packaging_name TEXT,
  barcode TEXT,
  factor REAL NOT NULL,
  base_unit TEXT NOT NULL,
  quantity REAL NOT NULL,
  price REAL NOT NULL,
  total REAL NOT NULL,
  -- The line's share of what the sale charged.
  charged REAL NOT NULL,
  cost REAL NOT NULL DEFAULT 0,
  kind TEXT NOT NULL CHECK (kind IN ('GOODS', 'RECIPE', 'SERVICE', 'CUSTOM')),
  worker_id INTEGER REFERENCES workers,
  worker_rate REAL
);
CREATE INDEX sale_lines_sale ON sale_lines (sale_id);
CREATE INDEX sale_lines_product ON sale_lines (product_id, sale_id);
CREATE INDEX sale_lines_custom ON sale_lines (custom_name, sale_id) WHERE custom_name IS NOT NULL;
CREATE INDEX sale_lines_original ON sale_lines (original_line_id) WHERE original_line_id IS NOT NULL;
CREATE INDEX sale_lines_worker ON sale_lines (worker_id) WHERE worker_id IS NOT NULL;

-- One row per piece of a receipt; `settled` is the part of it that its document took.
CREATE TABLE payments (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  receipt_group TEXT,
  receipt_number INTEGER NOT NULL,
  type TEXT NOT NULL,
  client_id INTEGER REFERENCES clients,
  supplier_id INTEGER REFERENCES suppliers,
  status TEXT NOT NULL DEFAULT 'ACTIVE',
  currency TEXT NOT NULL,
  rate REAL NOT NULL,
  amount_native REAL NOT NULL,
  base_amount REAL NOT NULL,
  cash_value REAL NOT NULL,
  settled REAL NOT NULL DEFAULT 0,
  sale_id INTEGER REFERENCES sales,
  purchase_id INTEGER,
  at TEXT NOT NULL,
  notes TEXT,
  cancel_reason TEXT,
  posting_id INTEGER REFERENCES postings,
  shift_id INTEGER REFERENCES shifts,
  user_id INTEGER NOT NULL REFERENCES users,
  created_at TEXT NOT NULL
);
CREATE INDEX payments_at ON payments (at);
CREATE INDEX payments_client ON payments (client_id, at) WHERE client_id IS NOT NULL;
CREATE INDEX payments_supplier ON payments (supplier_id, at) WHERE supplier_id IS NOT NULL;
CREATE INDEX payments_sale ON payments (sale_id) WHERE sale_id IS NOT NULL;
CREATE INDEX payments_purchase ON payments (purchase_id) WHERE purchase_id IS NOT NULL;
CREATE INDEX payments_receipt ON payments (receipt_number);

CREATE TABLE adjustments (
  id INTEGER PRIMARY KEY,
  client_id INTEGER REFERENCES clients,
  supplier_id INTEGER REFERENCES suppliers,
  type TEXT NOT NULL,
  direction TEXT NOT NULL,
  amount REAL NOT NULL,
  amount_native REAL NOT NULL,
  currency TEXT NOT NULL,
  rate REAL NOT NULL,
  sale_id INTEGER REFERENCES sales,
  purchase_id INTEGER,
  cash_refund INTEGER NOT NULL DEFAULT 0,
  note TEXT,
  effective_date TEXT NOT NULL,
  user_id INTEGER NOT NULL REFERENCES users
);
CREATE INDEX adjustments_client ON adjustments (client_id) WHERE client_id IS NOT NULL;
CREATE INDEX adjustments_supplier ON adjustments (supplier_id) WHERE supplier_id IS NOT NULL;
CREATE INDEX adjustments_sale ON adjustments (sale_id) WHERE sale_id IS NOT NULL;

CREATE TABLE expense_categories (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL,
  name_key TEXT NOT NULL UNIQUE,
  icon TEXT
);
CREATE TABLE expenses (
  id INTEGER PRIMARY KEY,
  category TEXT NOT NULL,
  amount REAL NOT NULL,
  currency TEXT NOT NULL,
  rate REAL NOT NULL,
  base_amount REAL NOT NULL,
  notes TEXT,
  at TEXT NOT NULL,
  status TEXT NOT NULL DEFAULT 'ACTIVE',
  purchase_id INTEGER,
  worker_id INTEGER REFERENCES workers,
  shift_id INTEGER REFERENCES shifts,
  user_id INTEGER NOT NULL REFERENCES users
);
CREATE INDEX expenses_at ON expenses (at);
CREATE INDEX expenses_purchase ON expenses (purchase_id) WHERE purchase_id IS NOT NULL;
CREATE INDEX expenses_worker ON expenses (worker_id) WHERE worker_id IS NOT NULL;
