CREATE TABLE settings (key TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;
CREATE TABLE counters (name TEXT PRIMARY KEY, value INTEGER NOT NULL) WITHOUT ROWID;
-- Answers of creating requests, so that a repeated request changes nothing.
CREATE TABLE requests (key TEXT PRIMARY KEY, content_hash TEXT NOT NULL, answer TEXT NOT NULL, at TEXT NOT NULL) WITHOUT ROWID;

CREATE TABLE users (
  id INTEGER PRIMARY KEY,
  username TEXT NOT NULL UNIQUE COLLATE NOCASE,
  password TEXT NOT NULL,
  role TEXT NOT NULL,
  appearance TEXT
);
CREATE TABLE user_rights (
  user_id INTEGER NOT NULL REFERENCES users ON DELETE CASCADE,
  right TEXT NOT NULL,
  PRIMARY KEY (user_id, right)
) WITHOUT ROWID;
CREATE TABLE sessions (
  token_hash TEXT PRIMARY KEY,
  user_id INTEGER NOT NULL REFERENCES users ON DELETE CASCADE,
  created_at TEXT NOT NULL,
  used_at TEXT NOT NULL
) WITHOUT ROWID;
CREATE INDEX sessions_user ON sessions (user_id);

CREATE TABLE terminals (
  id INTEGER PRIMARY KEY,
  device_id TEXT NOT NULL UNIQUE,
  name TEXT NOT NULL,
  named_here INTEGER NOT NULL DEFAULT 0,
  kind TEXT NOT NULL,
  last_seen_at TEXT NOT NULL
);
CREATE TABLE audit (
  id INTEGER PRIMARY KEY,
  entity_type TEXT NOT NULL,
  entity_id INTEGER NOT NULL,
  action TEXT NOT NULL,
  username TEXT NOT NULL,
  at TEXT NOT NULL,
  snapshot TEXT
);
CREATE INDEX audit_entity ON audit (entity_type, entity_id, id);

CREATE TABLE currencies (
  code TEXT PRIMARY KEY,
  role TEXT NOT NULL CHECK (role IN ('BASE', 'SECOND', 'EXTRA')),
  rate_unit TEXT,
  decimals INTEGER
);
CREATE UNIQUE INDEX currencies_role ON currencies (role) WHERE role <> 'EXTRA';
-- Every change is a new row; the newest one is in force.
CREATE TABLE rates (id INTEGER PRIMARY KEY, code TEXT NOT NULL, rate REAL NOT NULL CHECK (rate > 0), at TEXT NOT NULL);
CREATE INDEX rates_code ON rates (code);
