-- Offers move nothing. Amounts are in the quotation's own currency; the client is kept as text, too, to outlive him.
CREATE TABLE quotations (
  id INTEGER PRIMARY KEY,
  reference INTEGER NOT NULL,
  status TEXT NOT NULL DEFAULT 'DRAFT',
  created_at TEXT NOT NULL,
  validity_date TEXT,
  client_id INTEGER REFERENCES clients,
  client_name TEXT,
  client_phone TEXT,
  currency TEXT NOT NULL,
  rate REAL NOT NULL,
  total REAL NOT NULL,
  notes TEXT,
  user_id INTEGER NOT NULL REFERENCES users
);
CREATE TABLE quotation_lines (
  id INTEGER PRIMARY KEY,
  quotation_id INTEGER NOT NULL REFERENCES quotations ON DELETE CASCADE,
  product_id INTEGER REFERENCES products,
  description TEXT NOT NULL,
  quantity REAL NOT NULL,
  unit_price REAL NOT NULL,
  total REAL NOT NULL
);
CREATE INDEX quotation_lines_quotation ON quotation_lines (quotation_id);
