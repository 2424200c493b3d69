CREATE TABLE accounts (
  code TEXT PRIMARY KEY,
  parent TEXT REFERENCES accounts,
  type TEXT NOT NULL,
  section TEXT,
  name_en TEXT NOT NULL,
  name_ar TEXT NOT NULL
) WITHOUT ROWID;
INSERT INTO accounts (code, parent, type, section, name_en, name_ar) VALUES
  ('1100', NULL, 'ASSET', NULL, 'Cash', 'الصندوق'),
  ('1200', NULL, 'ASSET', NULL, 'Accounts Receivable', 'الذمم المدينة'),
  ('1290', '1200', 'ASSET', NULL, 'Receivables Exchange Revaluation', 'إعادة تقييم الذمم المدينة'),
  ('1300', NULL, 'ASSET', NULL, 'Inventory', 'المخزون'),
  ('1500', NULL, 'ASSET', NULL, 'Fixed Assets', 'الأصول الثابتة'),
  ('1590', NULL, 'ASSET', NULL, 'Accumulated Depreciation', 'مجمع الإهلاك'),
  ('2100', NULL, 'LIABILITY', NULL, 'Accounts Payable', 'الذمم الدائنة'),
  ('2190', '2100', 'LIABILITY', NULL, 'Payables Exchange Revaluation', 'إعادة تقييم الذمم الدائنة'),
  ('2150', NULL, 'LIABILITY', NULL, 'Consignment Payable', 'مستحقات بضاعة الأمانة'),
  ('3100', NULL, 'EQUITY', NULL, 'Owner Withdrawals', 'مسحوبات المالك'),
  ('3150', NULL, 'EQUITY', NULL, 'Shareholder Capital', 'رأس مال الشركاء'),
  ('3200', NULL, 'EQUITY', NULL, 'Retained Earnings', 'الأرباح المحتجزة'),
  ('3300', NULL, 'EQUITY', NULL, 'Opening Balance Equity', 'أرصدة افتتاحية'),
  ('4100', NULL, 'REVENUE', 'revenue', 'Gross Sales', 'إجمالي المبيعات'),
  ('4150', NULL, 'CONTRA_REVENUE', 'revenue', 'Discounts', 'الحسومات'),
  ('4200', NULL, 'CONTRA_REVENUE', 'revenue', 'Returns', 'المرتجعات'),
  ('4300', NULL, 'REVENUE', 'other', 'Consignment Income', 'إيرادات بضاعة الأمانة'),
  ('5100', NULL, 'EXPENSE', 'cost', 'Cost of Goods Sold', 'تكلفة البضاعة المباعة'),
  ('5150', NULL, 'EXPENSE', 'operating', 'Purchase and Rounding Differences', 'فروقات الشراء والتقريب'),
  ('5200', NULL, 'EXPENSE', 'operating', 'Operating Expenses', 'المصاريف التشغيلية'),
  ('5250', NULL, 'EXPENSE', 'operating', 'Purchases without Stock', 'مشتريات بلا مخزون'),
  ('5300', NULL, 'EXPENSE', 'other', 'FX Revaluation', 'إعادة تقييم العملات'),
  ('5350', NULL, 'EXPENSE', 'other', 'Realized FX', 'فروقات صرف محققة'),
  ('5400', NULL, 'EXPENSE', 'operating', 'Bad Debt', 'ديون معدومة'),
  ('5450', NULL, 'EXPENSE', 'other', 'Balance Adjustments', 'تسويات الأرصدة'),
  ('5500', NULL, 'EXPENSE', 'other', 'Wastage and Shortage', 'التلف والنقص'),
  ('5510', NULL, 'EXPENSE', 'other', 'Inventory Gains', 'زيادات المخزون'),
  ('5520', NULL, 'EXPENSE', 'other', 'Cost Revaluation', 'إعادة تقييم التكلفة'),
  ('5600', NULL, 'EXPENSE', 'operating', 'Depreciation', 'الإهلاك'),
  ('5700', NULL, 'EXPENSE', 'other', 'Asset Disposal', 'استبعاد الأصول');

CREATE TABLE postings (
  id INTEGER PRIMARY KEY,
  at TEXT NOT NULL,
  date_only INTEGER NOT NULL DEFAULT 0,
  business_date TEXT NOT NULL,
  source_type TEXT NOT NULL,
  source_id INTEGER NOT NULL,
  receipt_group TEXT,
  description TEXT,
  reverses INTEGER REFERENCES postings,
  status TEXT NOT NULL DEFAULT 'POSTED',
  user_id INTEGER NOT NULL REFERENCES users,
  shift_id INTEGER REFERENCES shifts,
  created_at TEXT NOT NULL
);
CREATE INDEX postings_day ON postings (business_date);
CREATE INDEX postings_at ON postings (at);
CREATE INDEX postings_source ON postings (source_type, source_id);
CREATE INDEX postings_shift ON postings (shift_id) WHERE shift_id IS NOT NULL;
CREATE UNIQUE INDEX postings_reverses ON postings (reverses) WHERE reverses IS NOT NULL;

-- `derived` lines follow from the moves below and are never given by a caller.
CREATE TABLE posting_lines (
  id INTEGER PRIMARY KEY,
  posting_id INTEGER NOT NULL REFERENCES postings,
  account TEXT NOT NULL REFERENCES accounts,
  amount REAL NOT NULL,
  derived INTEGER NOT NULL DEFAULT 0,
  text_key TEXT,
  text_param TEXT
);
CREATE INDEX posting_lines_posting ON posting_lines (posting_id);
CREATE INDEX posting_lines_account ON posting_lines (account, posting_id, amount);

CREATE TABLE cash_boxes (currency TEXT PRIMARY KEY, amount REAL NOT NULL, value REAL NOT NULL) WITHOUT ROWID;
CREATE TABLE cash_moves (
  id INTEGER PRIMARY KEY,
  posting_id INTEGER NOT NULL REFERENCES postings,
  currency TEXT NOT NULL,
  drawer TEXT NOT NULL,
  amount_native REAL NOT NULL,
  value REAL NOT NULL,
  book_value REAL NOT NULL
);
CREATE INDEX cash_moves_posting ON cash_moves (posting_id);

CREATE TABLE party_moves (
  id INTEGER PRIMARY KEY,
  posting_id INTEGER NOT NULL REFERENCES postings,
  client_id INTEGER REFERENCES clients,
  supplier_id INTEGER REFERENCES suppliers,
  currency TEXT NOT NULL,
  amount_native REAL NOT NULL,
  value REAL NOT NULL,
  is_fx INTEGER NOT NULL DEFAULT 0,
  CHECK ((client_id IS NULL) <> (supplier_id IS NULL))
);
CREATE INDEX party_moves_posting ON party_moves (posting_id);
CREATE INDEX party_moves_client ON party_moves (client_id, currency, is_fx, value, amount_native) WHERE client_id IS NOT NULL;
CREATE INDEX party_moves_supplier ON party_moves (supplier_id, currency, is_fx, value, amount_native) WHERE supplier_id IS NOT NULL;

CREATE TABLE owner_moves (
  id INTEGER PRIMARY KEY,
  posting_id INTEGER NOT NULL REFERENCES postings,
  shareholder_id INTEGER NOT NULL REFERENCES shareholders,
  kind TEXT NOT NULL,
  value REAL NOT NULL
);
CREATE INDEX owner_moves_posting ON owner_moves (posting_id);
CREATE INDEX owner_moves_shareholder ON owner_moves (shareholder_id);

CREATE TABLE stock_moves (
  id INTEGER PRIMARY KEY,
  posting_id INTEGER NOT NULL REFERENCES postings,
  product_id INTEGER NOT NULL REFERENCES products,
  reason TEXT NOT NULL,
  quantity REAL NOT NULL,
  consigned REAL NOT NULL DEFAULT 0,
  value REAL NOT NULL,
  book_value REAL NOT NULL,
  against TEXT REFERENCES accounts,
  unit_cost REAL,
  pricing_currency TEXT,
  note TEXT,
  sale_line_id INTEGER REFERENCES sale_lines,
  purchase_line_id INTEGER,
  consignment_item_id INTEGER,
  reference_id INTEGER,
  shareholder_id INTEGER
);
CREATE INDEX stock_moves_posting ON stock_moves (posting_id);
CREATE INDEX stock_moves_product ON stock_moves (product_id, id);
CREATE INDEX stock_moves_sale_line ON stock_moves (sale_line_id) WHERE sale_line_id IS NOT NULL;
CREATE INDEX stock_moves_purchase_line ON stock_moves (purchase_line_id) WHERE purchase_line_id IS NOT NULL;
CREATE TABLE batch_moves (
  stock_move_id INTEGER NOT NULL REFERENCES stock_moves,
  batch_id INTEGER NOT NULL REFERENCES batches,
  quantity REAL NOT NULL,
  PRIMARY KEY (stock_move_id, batch_id)
) WITHOUT ROWID;
CREATE INDEX batch_moves_batch ON batch_moves (batch_id);

CREATE TABLE closed_years (year INTEGER PRIMARY KEY, closed_at TEXT NOT NULL, net_income REAL NOT NULL);
CREATE TABLE revaluations (
  id INTEGER PRIMARY KEY,
  currency TEXT NOT NULL,
  rate REAL NOT NULL,
  as_of TEXT NOT NULL,
  posting_id INTEGER REFERENCES postings
);
CREATE TABLE shareholders (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL,
  active INTEGER NOT NULL DEFAULT 1,
  percentage REAL NOT NULL DEFAULT 0
);
