-- A shift's details read its own documents, and a booking finds the payments it belongs to, without looking at all.
CREATE INDEX sales_shift ON sales (shift_id) WHERE shift_id IS NOT NULL;
CREATE INDEX purchases_shift ON purchases (shift_id) WHERE shift_id IS NOT NULL;
CREATE INDEX expenses_shift ON expenses (shift_id) WHERE shift_id IS NOT NULL;
CREATE INDEX payments_posting ON payments (posting_id);
