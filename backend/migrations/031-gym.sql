CREATE TABLE subscription_plans (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL,
  duration_value INTEGER NOT NULL,
  duration_unit TEXT NOT NULL,
  visit_limit INTEGER,
  price REAL NOT NULL,
  freeze_days_allowed INTEGER NOT NULL,
  max_freezes INTEGER NOT NULL,
  grace_days INTEGER NOT NULL,
  active INTEGER NOT NULL
);

-- Whose it is, what is owed on it and whether it was taken back stand in its sale. The plan's terms are those of that day.
CREATE TABLE subscriptions (
  id INTEGER PRIMARY KEY,
  number INTEGER NOT NULL UNIQUE,
  sale_id INTEGER NOT NULL UNIQUE REFERENCES sales,
  sale_line_id INTEGER NOT NULL REFERENCES sale_lines,
  plan_id INTEGER NOT NULL REFERENCES subscription_plans,
  plan_name TEXT NOT NULL,
  visit_limit INTEGER,
  freeze_days_allowed INTEGER NOT NULL,
  max_freezes INTEGER NOT NULL,
  grace_days INTEGER NOT NULL,
  start_date TEXT NOT NULL,
  end_date TEXT NOT NULL,
  cancelled_at TEXT
);
CREATE INDEX subscriptions_end ON subscriptions (end_date);

-- `days` are those added to the end; a freeze that still runs has none yet.
CREATE TABLE subscription_freezes (
  id INTEGER PRIMARY KEY,
  subscription_id INTEGER NOT NULL REFERENCES subscriptions,
  from_date TEXT NOT NULL,
  to_date TEXT,
  days INTEGER,
  reason TEXT NOT NULL,
  -- An administrator let it go beyond the plan's allowance.
  override INTEGER NOT NULL
);
CREATE INDEX subscription_freezes_subscription ON subscription_freezes (subscription_id);
CREATE UNIQUE INDEX subscription_freezes_running ON subscription_freezes (subscription_id) WHERE to_date IS NULL;

CREATE TABLE subscription_events (
  id INTEGER PRIMARY KEY,
  client_id INTEGER NOT NULL REFERENCES clients,
  type TEXT NOT NULL,
  details TEXT NOT NULL,
  at TEXT NOT NULL,
  user_id INTEGER NOT NULL REFERENCES users
);
CREATE INDEX subscription_events_client ON subscription_events (client_id);

-- Name, phone number and address are the client's own.
CREATE TABLE gym_profiles (
  client_id INTEGER PRIMARY KEY REFERENCES clients,
  birth_date TEXT,
  gender TEXT,
  emergency_name TEXT,
  emergency_phone TEXT,
  health_notes TEXT,
  notes TEXT
);

CREATE TABLE check_ins (
  id INTEGER PRIMARY KEY,
  client_id INTEGER NOT NULL REFERENCES clients,
  subscription_id INTEGER REFERENCES subscriptions,
  result TEXT NOT NULL,
  admitted INTEGER NOT NULL,
  at TEXT NOT NULL,
  out_at TEXT
);
CREATE INDEX check_ins_at ON check_ins (at);
CREATE INDEX check_ins_client ON check_ins (client_id, at);
CREATE INDEX check_ins_subscription ON check_ins (subscription_id) WHERE admitted;
