CREATE TABLE manufacturing_orders (
  id INTEGER PRIMARY KEY,
  product_id INTEGER NOT NULL REFERENCES products,
  quantity REAL NOT NULL,
  -- Of one base unit of this batch, in the base currency.
  unit_cost REAL NOT NULL DEFAULT 0,
  at TEXT NOT NULL,
  user_id INTEGER NOT NULL REFERENCES users
);
