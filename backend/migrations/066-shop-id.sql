-- Tells this shop from others, for devices that meet several. Backups made before it had a name get the same one.
INSERT INTO settings (key, value)
SELECT 'identity', json_object('id', coalesce(
  (SELECT printf('%s-%s-%d', at, entity_type, entity_id) FROM audit ORDER BY id LIMIT 1),
  lower(hex(randomblob(8)))));
