import { inject } from '@angular/core';
import { UsageService } from '../../core/device/usage-service.ts';
import { AnnouncementService } from '../shared/announcement-service.ts';
import { type AnnouncementCard } from './announcement-cards.ts';

const keyOf = ({ id, updatedAt, title }: AnnouncementCard): string => id || updatedAt || title || '';

/** Which cards were read since the band opened. Once all are, the shop has seen the news. */
export class ReadCards {
  private readonly announcements = inject(AnnouncementService);
  private readonly usage = inject(UsageService);
  private readonly keys = new Set<string>();
  private isAllSeen = false;

  needs(card: AnnouncementCard): boolean {
    return !this.isAllSeen && !this.keys.has(keyOf(card));
  }

  add(card: AnnouncementCard): void {
    const key = keyOf(card);
    if (!this.keys.has(key) && card.id) this.usage.record('news.seen', card.id);
    this.keys.add(key);
    if (this.announcements.current().every(card => this.keys.has(keyOf(card)))) this.seeAll();
  }

  seeAll(): void {
    if (!this.isAllSeen) this.announcements.markSeen();
    this.isAllSeen = true;
  }
}
