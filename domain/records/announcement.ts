/** What the maker tells every shop. Any text may be missing. */
export interface Announcement {
  id: string;
  titleAr?: string;
  titleEn?: string;
  bodyAr?: string;
  bodyEn?: string;
  /** Present when there is a picture; it comes from /announcements/{id}/image. */
  imageUrl?: string;
  updatedAt?: string;
}

export interface AnnouncementsAnswer {
  announcements: Announcement[];
  /** The shop hasn't seen this set. */
  hasNew: boolean;
}
