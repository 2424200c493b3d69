import { signal } from '@angular/core';
import { type Observable } from 'rxjs';
import { type AlertPage } from '../../api/dashboard-service.ts';
import { latest } from '../../core/ui/latest.ts';

/** An alert list that is read page after page. It opens by itself when its first page holds something urgent. */
export class AlertPages<T> {
  readonly rows = signal<readonly T[]>([]);
  readonly total = signal(0);
  readonly hasMore = signal(false);
  readonly isLoadingMore = signal(false);
  readonly isOpen = signal(false);

  private readonly newest = latest();
  private readonly read: (page: number) => Observable<AlertPage<T>>;
  private readonly isUrgent: (row: T) => boolean;
  private page = 0;

  constructor(read: (page: number) => Observable<AlertPage<T>>, isUrgent: (row: T) => boolean) {
    this.read = read;
    this.isUrgent = isUrgent;
  }

  /** The rows stay until the new ones are there: without them, the page would be shorter, and scroll up. */
  load(): void {
    this.isLoadingMore.set(false);
    this.newest(this.read(0)).subscribe({
      next: page => {
        this.rows.set([]);
        this.append(page);
        if (page.content.some(this.isUrgent)) this.isOpen.set(true);
      },
      error: error => console.error(error),
    });
  }

  loadMore(): void {
    if (this.isLoadingMore() || !this.hasMore()) return;
    this.isLoadingMore.set(true);
    this.newest(this.read(this.page + 1)).subscribe({
      next: page => this.append(page),
      error: error => {
        console.error(error);
        this.isLoadingMore.set(false);
      },
    });
  }

  toggle(): void {
    this.isOpen.update(isOpen => !isOpen);
  }

  private append({ content, page, totalElements, last }: AlertPage<T>): void {
    this.page = page;
    this.rows.update(rows => [...rows, ...content]);
    this.total.set(totalElements);
    this.hasMore.set(!last);
    this.isLoadingMore.set(false);
  }
}
