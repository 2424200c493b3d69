-- What people know the thing by that a request recorded, as JSON.
ALTER TABLE requests ADD COLUMN known TEXT;
