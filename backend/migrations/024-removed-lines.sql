-- Edits leave the lines that they removed; searches must not find a sale by them.
CREATE INDEX sale_lines_removed ON sale_lines (sale_id) WHERE quantity = 0;
