-- Who owned how much of the shop, and when; `valid_to` is open for what holds now.
CREATE TABLE ownership_periods (
  id INTEGER PRIMARY KEY,
  shareholder_id INTEGER NOT NULL REFERENCES shareholders,
  percentage REAL NOT NULL,
  valid_from TEXT NOT NULL,
  valid_to TEXT
);
CREATE INDEX ownership_periods_shareholder ON ownership_periods (shareholder_id);

CREATE TABLE owner_transactions (
  id INTEGER PRIMARY KEY,
  shareholder_id INTEGER NOT NULL REFERENCES shareholders,
  type TEXT NOT NULL CHECK (type IN ('CONTRIBUTION', 'WITHDRAWAL')),
  status TEXT NOT NULL DEFAULT 'ACTIVE',
  amount REAL NOT NULL,
  currency TEXT NOT NULL,
  rate REAL NOT NULL,
  base_amount REAL NOT NULL,
  notes TEXT,
  at TEXT NOT NULL,
  created_at TEXT NOT NULL,
  cancel_reason TEXT,
  cancelled_at TEXT,
  shift_id INTEGER REFERENCES shifts,
  user_id INTEGER NOT NULL REFERENCES users
);
CREATE INDEX owner_transactions_at ON owner_transactions (at);
CREATE INDEX owner_transactions_shareholder ON owner_transactions (shareholder_id);
CREATE INDEX owner_transactions_shift ON owner_transactions (shift_id) WHERE shift_id IS NOT NULL;
