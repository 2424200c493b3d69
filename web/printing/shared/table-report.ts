/** What a screen found out, to be printed as it is shown: all texts are in the user's language already. */
export interface TableReport {
  title: string;
  /** What it is about, one line each. */
  lines: string[];
  figures: { label: string; value: string }[];
  columns: ReportColumn[];
  rows: string[][];
  /** Stands in the place of rows where there are none. */
  empty: string;
  note?: string;
}

interface ReportColumn {
  heading: string;
  /** The widest one; or signed numbers and codes, which keep their order inside Arabic. */
  kind: 'name' | 'text' | 'number';
}
