-- Accounting and the report of purchase prices now need the right to see costs. Whoever used them goes on.
INSERT OR IGNORE INTO user_rights (user_id, right)
SELECT user_id, 'SHOW_COSTS' FROM user_rights WHERE right IN ('PAGE_ACCOUNTING', 'REPORT_PURCHASE_PRICES');
