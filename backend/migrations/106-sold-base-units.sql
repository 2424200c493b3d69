-- What was sold of a product counts in its base unit: three pieces and two boxes of 24 are 51 pieces, not five.
INSERT INTO product_days
  SELECT product_id, day, sum(iif(type = 'SALE', 1, -1) * quantity * (factor - 1)), 0, 0
  FROM sale_lines l JOIN sales s ON s.id = l.sale_id WHERE factor <> 1 AND day IS NOT NULL GROUP BY product_id, day
  ON CONFLICT DO UPDATE SET quantity = round(quantity + excluded.quantity, 6);

DROP TRIGGER sales_moved;
DROP TRIGGER sale_lines_added;
DROP TRIGGER sale_lines_changed;
CREATE TRIGGER sales_moved AFTER UPDATE OF day ON sales WHEN new.day IS NOT old.day BEGIN
  INSERT INTO product_days
    SELECT product_id, moved.day, sign * quantity * factor, sign * charged, sign * cost
    FROM sale_lines, (SELECT old.day AS day, iif(new.type = 'SALE', -1, 1) AS sign
                      UNION ALL SELECT new.day, iif(new.type = 'SALE', 1, -1)) moved
    WHERE sale_id = new.id AND moved.day IS NOT NULL
    ON CONFLICT DO UPDATE SET quantity = round(quantity + excluded.quantity, 6),
      revenue = round(revenue + excluded.revenue, 6), cost = round(cost + excluded.cost, 6);
END;
CREATE TRIGGER sale_lines_added AFTER INSERT ON sale_lines BEGIN
  INSERT INTO product_days
    SELECT new.product_id, day, sign * new.quantity * new.factor, sign * new.charged, sign * new.cost
    FROM (SELECT day, iif(type = 'SALE', 1, -1) AS sign FROM sales WHERE id = new.sale_id) WHERE day IS NOT NULL
    ON CONFLICT DO UPDATE SET quantity = round(quantity + excluded.quantity, 6),
      revenue = round(revenue + excluded.revenue, 6), cost = round(cost + excluded.cost, 6);
END;
CREATE TRIGGER sale_lines_changed AFTER UPDATE OF quantity, factor, charged, cost ON sale_lines BEGIN
  INSERT INTO product_days
    SELECT new.product_id, day, sign * (new.quantity * new.factor - old.quantity * old.factor), sign * (new.charged - old.charged),
           sign * (new.cost - old.cost)
    FROM (SELECT day, iif(type = 'SALE', 1, -1) AS sign FROM sales WHERE id = new.sale_id) WHERE day IS NOT NULL
    ON CONFLICT DO UPDATE SET quantity = round(quantity + excluded.quantity, 6),
      revenue = round(revenue + excluded.revenue, 6), cost = round(cost + excluded.cost, 6);
END;
