import { Injectable } from '@angular/core';
import { distinctUntilChanged } from 'rxjs';
import { LiveValue } from '../../core/live-value.ts';
import { localStore } from '../../core/local-store.ts';
import {
  DRAFT_VERSION,
  type NewDraft,
  type PurchaseDraft,
  type PurchaseDraftSummary,
  isEmptyDraft,
  isStaleDraft,
  readDraft,
  summariseDraft,
} from '../draft/purchase-draft.ts';

export type { PurchaseDraft, PurchaseDraftSummary };

const STORE_KEY = 'sarvo_purchase_draft_v1';

const isAnything = (value: unknown): value is unknown => value !== null;

/** Keeps the new purchase that isn't saved yet on this device, through reloads and restarts. */
@Injectable({ providedIn: 'root' })
export class PurchaseDraftService {
  private readonly exists = new LiveValue(this.has());

  readonly hasDraft$ = this.exists.changes.pipe(distinctUntilChanged());

  /** The same for views, which follow it. */
  get hasDraft(): boolean {
    return this.exists.value;
  }

  load(): PurchaseDraft | null {
    return readDraft(localStore.read(STORE_KEY, isAnything));
  }

  has(): boolean {
    const draft = this.load();
    return !!draft && !isEmptyDraft(draft);
  }

  /** An empty one clears the store. */
  save(draft: NewDraft, requestKey: string): void {
    if (isEmptyDraft(draft)) return this.clear();
    const stored = { ...draft, requestKey, version: DRAFT_VERSION, savedAt: new Date().toISOString() };
    if (localStore.write(STORE_KEY, stored)) this.exists.set(true);
  }

  clear(): void {
    localStore.remove(STORE_KEY);
    this.exists.set(false);
  }

  /** Calls `changed` whenever another tab keeps, saves or discards it. Answers the function that ends this. */
  follow(changed: () => void): () => void {
    const onStorage = ({ key }: StorageEvent) => {
      if (key !== STORE_KEY && key !== null) return;
      this.exists.set(this.has());
      changed();
    };
    addEventListener('storage', onStorage);
    return () => removeEventListener('storage', onStorage);
  }

  isStale(draft: PurchaseDraft): boolean {
    return isStaleDraft(draft, new Date());
  }

  summarise(draft: PurchaseDraft): PurchaseDraftSummary {
    return summariseDraft(draft);
  }
}
