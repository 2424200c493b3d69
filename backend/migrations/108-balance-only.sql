-- What corrections took off a balance without settling any document: so much of the open ones stays open.
ALTER TABLE clients ADD COLUMN balance_only REAL NOT NULL DEFAULT 0;
ALTER TABLE suppliers ADD COLUMN balance_only REAL NOT NULL DEFAULT 0;
