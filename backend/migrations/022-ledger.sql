-- What of a document's remainder `revalued` was found for: as that is settled, its share of the difference goes back.
ALTER TABLE sales ADD COLUMN revalued_of REAL NOT NULL DEFAULT 0;
ALTER TABLE purchases ADD COLUMN revalued_of REAL NOT NULL DEFAULT 0;

-- The journal is read by account and day, and by kind and day, however long it is.
ALTER TABLE posting_lines ADD COLUMN booked_on TEXT;
UPDATE posting_lines SET booked_on = (SELECT business_date FROM postings WHERE id = posting_id);
DROP INDEX posting_lines_account;
CREATE INDEX posting_lines_account ON posting_lines (account, booked_on, posting_id, amount);
CREATE INDEX postings_type ON postings (source_type, business_date);
CREATE TRIGGER posting_lines_moved AFTER UPDATE OF business_date ON postings
WHEN new.business_date <> old.business_date BEGIN
  UPDATE posting_lines SET booked_on = new.business_date WHERE posting_id = new.id;
END;
