-- Lists of sales ask of each line whether consigned goods left with it. Hardly any did.
CREATE INDEX stock_moves_consigned ON stock_moves (sale_line_id) WHERE consigned <> 0;
