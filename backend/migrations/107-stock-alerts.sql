-- What is sold out is asked for after every sale.
CREATE INDEX products_quantity ON products (quantity) WHERE deleted_at IS NULL;
