-- Narrower indexes are read in less time; the lists of a payment status have their own.
DROP INDEX sales_by_date;
CREATE INDEX sales_by_date ON sales (at, id, client_id) WHERE NOT reversal;
DROP INDEX sales_by_total;
CREATE INDEX sales_by_total ON sales (total, id, at, client_id) WHERE NOT reversal;
DROP INDEX sales_never_paid;
CREATE INDEX sales_paid_by_date ON sales (payment_status, at, id)
  WHERE NOT reversal AND type = 'SALE' AND (status = 'ACTIVE' OR paid > 0);
CREATE INDEX sales_paid_by_total ON sales (payment_status, total, id)
  WHERE NOT reversal AND type = 'SALE' AND (status = 'ACTIVE' OR paid > 0);
CREATE INDEX sales_reversals ON sales (id) WHERE reversal;
-- Few sales let the customer off a rest.
DROP INDEX sales_day;
CREATE INDEX sales_day ON sales (day, type, status);
CREATE INDEX sales_forgiven ON sales (day, settlement_discount) WHERE settlement_discount <> 0;
