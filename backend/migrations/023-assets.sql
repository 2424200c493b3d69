-- What the shop owns for years. `cost` and `residual` are in the base currency, `cost_native` as it was paid.
CREATE TABLE fixed_assets (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL,
  category TEXT,
  purchase_date TEXT NOT NULL,
  currency TEXT NOT NULL,
  rate REAL NOT NULL,
  cost_native REAL NOT NULL,
  cost REAL NOT NULL,
  residual REAL NOT NULL,
  life_months INTEGER NOT NULL,
  opening INTEGER NOT NULL,
  disposed_on TEXT,
  proceeds REAL
);

-- `number` counts the months of an asset's life from 1, so that none is charged twice.
CREATE TABLE asset_charges (
  asset_id INTEGER NOT NULL REFERENCES fixed_assets,
  number INTEGER NOT NULL,
  due TEXT NOT NULL,
  amount REAL NOT NULL,
  PRIMARY KEY (asset_id, number)
) WITHOUT ROWID;
