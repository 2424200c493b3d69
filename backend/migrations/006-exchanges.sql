-- What an exchange gained or lost follows from its posting.
CREATE TABLE currency_exchanges (
  id INTEGER PRIMARY KEY,
  effective_date TEXT NOT NULL,
  created_at TEXT NOT NULL,
  from_currency TEXT NOT NULL,
  from_amount REAL NOT NULL,
  from_rate REAL,
  to_currency TEXT NOT NULL,
  to_amount REAL NOT NULL,
  to_rate REAL,
  note TEXT,
  user_id INTEGER NOT NULL REFERENCES users
);
CREATE INDEX currency_exchanges_date ON currency_exchanges (effective_date);
