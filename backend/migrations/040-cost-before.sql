-- What a product cost before goods came in with a purchase: once those are gone again, it costs as much as before.
ALTER TABLE stock_moves ADD COLUMN cost_before REAL;
