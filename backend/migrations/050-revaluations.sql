-- What a revaluation added to a document and what went back since, by posting: tells what it was worth on an earlier day.
-- `anew` puts another value in place of the one before. The sums are the documents' `revalued`.
CREATE TABLE revaluation_moves (
  id INTEGER PRIMARY KEY,
  posting_id INTEGER NOT NULL REFERENCES postings,
  sale_id INTEGER REFERENCES sales,
  purchase_id INTEGER REFERENCES purchases,
  amount REAL NOT NULL,
  anew INTEGER NOT NULL
);
CREATE INDEX revaluation_moves_sale ON revaluation_moves (sale_id) WHERE sale_id IS NOT NULL;
CREATE INDEX revaluation_moves_purchase ON revaluation_moves (purchase_id) WHERE purchase_id IS NOT NULL;

INSERT INTO revaluation_moves (posting_id, sale_id, amount, anew)
  SELECT (SELECT max(posting_id) FROM revaluations r WHERE r.currency = s.currency), id, revalued, 1
  FROM sales s WHERE revalued <> 0;
INSERT INTO revaluation_moves (posting_id, purchase_id, amount, anew)
  SELECT (SELECT max(posting_id) FROM revaluations r WHERE r.currency = p.currency), id, revalued, 1
  FROM purchases p WHERE revalued <> 0;
