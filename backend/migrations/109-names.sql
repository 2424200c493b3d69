-- One name for each thing, also for what the first shops got another name for.
UPDATE accounts SET name_ar = 'الخصومات' WHERE code = '4150';
UPDATE accounts SET name_ar = 'فائض المخزون' WHERE code = '5510';
-- A free-text item that was sold without a name is read in either language.
UPDATE products SET name = 'مادة حرة / Custom Item' WHERE id = 1;
UPDATE sale_lines SET product_name = 'مادة حرة / Custom Item' WHERE product_id = 1;
