import { EMPTY, type Observable, expand, map, reduce } from 'rxjs';
import { type PageResult } from './page-result.ts';

/** Every row of a list, read page after page: `allPages(page => service.search({ page, size: 500 }))`. */
export const allPages = <Row extends { id: number }>(
  read: (page: number) => Observable<PageResult<Row>>,
): Observable<Row[]> =>
  read(0).pipe(
    expand(({ totalPages }, index) => (index + 1 < totalPages ? read(index + 1) : EMPTY)),
    // A row that was added meanwhile pushes others onto the next page, where they come again.
    reduce((rows, { content }) => {
      for (const row of content) rows.set(row.id, row);
      return rows;
    }, new Map<number, Row>()),
    map(rows => [...rows.values()]),
  );
