import { type Params, all, value } from './db.ts';

export interface PageQuery {
  page: number;
  size: number;
}

export interface PageResult<Row> {
  content: Row[];
  totalElements: number;
  totalPages: number;
}

/**
 * One page of a list. `from` is everything from FROM to before ORDER BY; `order` comes from a fixed list, never from
 * a request.
 */
export function pageOf<Row>(
  columns: string,
  from: string,
  order: string,
  params: Params,
  { page, size }: PageQuery,
): PageResult<Row> {
  const totalElements = value<number>(`SELECT count(*) ${from}`, params)!;
  const offset = page * size;
  const content =
    offset < totalElements
      ? all<Row>(`SELECT ${columns} ${from} ORDER BY ${order} LIMIT :limit OFFSET :offset`, {
          ...params,
          limit: size,
          offset,
        })
      : [];
  return { content, totalElements, totalPages: Math.ceil(totalElements / size) };
}
