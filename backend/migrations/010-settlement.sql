-- What a sale's payments settled, kept beside it so that open sales can be found without reading all payments.
ALTER TABLE sales ADD COLUMN linked REAL NOT NULL DEFAULT 0;
-- How far a sale is settled: whatever shows, filters or sums it reads these three columns.
ALTER TABLE sales ADD COLUMN paid REAL AS (round(counter + credit + linked + written_off + fx_settled, 6));
ALTER TABLE sales ADD COLUMN remaining REAL AS (
  CASE WHEN type = 'SALE' AND status = 'ACTIVE' AND client_id IS NOT NULL
    THEN round(max(0, total - paid - returned_debt), 6) ELSE 0 END);
ALTER TABLE sales ADD COLUMN payment_status TEXT AS (
  CASE WHEN remaining <= 0.01 THEN 'PAID' WHEN paid > 0 THEN 'PARTIAL' ELSE 'UNPAID' END);
CREATE INDEX sales_open ON sales (client_id, currency, rate, remaining) WHERE remaining > 0;
CREATE INDEX payments_receipt ON payments (receipt_number);
