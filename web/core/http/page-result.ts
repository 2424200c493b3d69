/** One page of a list; pages count from 0. */
export interface PageResult<T> {
  content: T[];
  totalElements: number;
  totalPages: number;
}
