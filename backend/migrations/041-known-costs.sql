-- Goods that left right before a purchase did so at the cost price of that time.
UPDATE stock_moves SET cost_before = (
  SELECT iif(before.quantity < 0 AND before.purchase_line_id IS NULL, before.unit_cost, NULL) FROM stock_moves before
  WHERE before.product_id = stock_moves.product_id AND before.id < stock_moves.id ORDER BY before.id DESC LIMIT 1)
WHERE purchase_line_id IS NOT NULL AND quantity > 0;
