-- What lists and searches of sales read, without the reversals of cancelled ones.
CREATE INDEX sales_listed ON sales (at) WHERE NOT reversal;
DROP INDEX sale_lines_product;
CREATE INDEX sale_lines_product ON sale_lines (product_id, sale_id);
CREATE INDEX sale_lines_custom ON sale_lines (custom_name, sale_id) WHERE custom_name IS NOT NULL;
