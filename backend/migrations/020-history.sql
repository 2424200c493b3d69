-- Whatever filters, orders or counts the history of sales is answered from these two alone.
DROP INDEX sales_listed;
CREATE INDEX sales_by_date ON sales (at, id, client_id, type, payment_status) WHERE NOT reversal;
CREATE INDEX sales_by_total ON sales (total, id, at, client_id, type, payment_status) WHERE NOT reversal;
