-- A login that only stopped workers had is free for another.
CREATE TABLE workers_anew (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL,
  name_key TEXT NOT NULL UNIQUE,
  service_rate REAL NOT NULL DEFAULT 0,
  goods_rate REAL NOT NULL DEFAULT 0,
  user_id INTEGER REFERENCES users,
  active INTEGER NOT NULL DEFAULT 1,
  days_off TEXT NOT NULL DEFAULT ''
);
INSERT INTO workers_anew
  SELECT id, name, name_key, service_rate, goods_rate, user_id, active, coalesce(days_off, '') FROM workers;
DROP TABLE workers;
ALTER TABLE workers_anew RENAME TO workers;
CREATE UNIQUE INDEX workers_user ON workers (user_id) WHERE active AND user_id IS NOT NULL;

CREATE TABLE appointments (
  id INTEGER PRIMARY KEY,
  client_id INTEGER REFERENCES clients,
  name TEXT NOT NULL,
  phone TEXT,
  phone_key TEXT,
  worker_id INTEGER REFERENCES workers,
  start_at TEXT NOT NULL,
  end_at TEXT NOT NULL,
  duration_minutes INTEGER NOT NULL,
  status TEXT NOT NULL,
  note TEXT,
  walk_in INTEGER NOT NULL,
  sale_id INTEGER REFERENCES sales,
  arrived_at TEXT,
  started_at TEXT,
  finished_at TEXT
);
CREATE INDEX appointments_start ON appointments (start_at);
CREATE INDEX appointments_client ON appointments (client_id) WHERE client_id IS NOT NULL;
CREATE INDEX appointments_phone ON appointments (phone_key) WHERE phone_key IS NOT NULL;

CREATE TABLE appointment_services (
  appointment_id INTEGER NOT NULL REFERENCES appointments,
  position INTEGER NOT NULL,
  product_id INTEGER NOT NULL REFERENCES products,
  name TEXT NOT NULL,
  PRIMARY KEY (appointment_id, position)
) WITHOUT ROWID;

-- Customers hold the number on paper: it is never given twice.
CREATE TABLE repair_tickets (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  customer_name TEXT NOT NULL,
  customer_phone TEXT,
  device_brand TEXT,
  device_model TEXT,
  device_serial TEXT,
  reported_fault TEXT,
  accessories TEXT,
  condition_notes TEXT,
  estimated_cost REAL,
  deposit_amount REAL,
  currency TEXT,
  technician TEXT,
  promised_at TEXT,
  diagnosis_notes TEXT,
  work_done TEXT,
  status TEXT NOT NULL,
  received_at TEXT NOT NULL,
  delivered_at TEXT
);
CREATE INDEX repair_tickets_received ON repair_tickets (received_at);
