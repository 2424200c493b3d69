/** One change of a record, with the values before and after it where there are both. */
export interface AuditEntry {
  action: string;
  createdAt: string;
  username: string;
  snapshot: Record<string, unknown> | null;
}
