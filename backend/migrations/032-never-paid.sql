-- Few sales are cancelled before anybody pays: lists by payment status leave them out without reading all others.
CREATE INDEX sales_never_paid ON sales (id) WHERE status <> 'ACTIVE' AND paid <= 0;
