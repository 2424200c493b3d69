-- Orders are told apart by their table's label, whatever its letters' case: a table has one open order.
CREATE TABLE table_orders (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  label TEXT NOT NULL COLLATE NOCASE,
  status TEXT NOT NULL DEFAULT 'OPEN',
  -- Opened for the guests whom the table was booked for.
  booked INTEGER NOT NULL DEFAULT 0,
  opened_at TEXT NOT NULL,
  closed_at TEXT,
  sale_id INTEGER REFERENCES sales
);
CREATE UNIQUE INDEX table_orders_open ON table_orders (label) WHERE status = 'OPEN';
CREATE INDEX table_orders_sale ON table_orders (sale_id);

-- `price` is in the base currency for one packaging.
CREATE TABLE table_order_lines (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  order_id INTEGER NOT NULL REFERENCES table_orders,
  product_id INTEGER NOT NULL REFERENCES products,
  packaging_id INTEGER REFERENCES packagings,
  custom_name TEXT,
  quantity REAL NOT NULL,
  sent_quantity REAL NOT NULL DEFAULT 0,
  price REAL NOT NULL,
  notes TEXT,
  added_at TEXT NOT NULL
);
CREATE INDEX table_order_lines_order ON table_order_lines (order_id);
CREATE INDEX table_order_lines_product ON table_order_lines (product_id);
CREATE INDEX table_order_lines_packaging ON table_order_lines (packaging_id);

-- Tables beyond the hall's count keep their settings for the day it grows again.
CREATE TABLE hall_tables (
  label INTEGER PRIMARY KEY,
  seats INTEGER NOT NULL DEFAULT 4,
  shape TEXT NOT NULL DEFAULT 'SQUARE',
  rotation INTEGER NOT NULL DEFAULT 0,
  x INTEGER,
  y INTEGER,
  reservation TEXT
);
