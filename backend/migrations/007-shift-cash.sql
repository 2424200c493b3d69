-- The cash a shift began with, as it was counted, and what one unit of each currency was worth in the base currency
-- when the shift's cash was counted at its end. Shifts from before have neither.
ALTER TABLE shifts ADD COLUMN starting_currency TEXT;
ALTER TABLE shifts ADD COLUMN starting_amount REAL;
ALTER TABLE shifts ADD COLUMN unit_values TEXT;
