CREATE TABLE consignment_lots (
  id INTEGER PRIMARY KEY,
  lot_number INTEGER NOT NULL,
  supplier_id INTEGER NOT NULL REFERENCES suppliers,
  status TEXT NOT NULL DEFAULT 'OPEN' CHECK (status IN ('OPEN', 'SETTLED', 'CANCELLED')),
  commission_type TEXT NOT NULL,
  commission_value REAL NOT NULL,
  notes TEXT,
  received_at TEXT NOT NULL,
  -- What the settlement came to, as it was answered then.
  settled TEXT,
  user_id INTEGER NOT NULL REFERENCES users
);
CREATE INDEX consignment_lots_supplier ON consignment_lots (supplier_id);

-- Quantities are in base units; `factor` of them are in the unit that the goods were received in.
CREATE TABLE consignment_items (
  id INTEGER PRIMARY KEY,
  lot_id INTEGER NOT NULL REFERENCES consignment_lots,
  product_id INTEGER NOT NULL REFERENCES products,
  packaging_id INTEGER REFERENCES packagings,
  factor REAL NOT NULL,
  received REAL NOT NULL,
  remaining REAL NOT NULL,
  reference_price REAL,
  -- What the consignor gets for a base unit that was lost, used or taken instead of sold.
  compensation REAL NOT NULL
);
CREATE INDEX consignment_items_lot ON consignment_items (lot_id);
CREATE INDEX consignment_items_product ON consignment_items (product_id) WHERE remaining > 0;

-- Which lots the consigned part of a stock movement came from or went back to.
CREATE TABLE consignment_moves (
  stock_move_id INTEGER NOT NULL REFERENCES stock_moves,
  item_id INTEGER NOT NULL REFERENCES consignment_items,
  quantity REAL NOT NULL,
  -- What the consignor is owed for it. For sold units that follows from their sale, and this is 0.
  owed REAL NOT NULL DEFAULT 0,
  PRIMARY KEY (stock_move_id, item_id)
) WITHOUT ROWID;
CREATE INDEX consignment_moves_item ON consignment_moves (item_id);
