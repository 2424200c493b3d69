import { type UpdateErrorKind, type UpdateStatus } from '../../../domain/records/host.ts';

/** The update that is on its way to this computer. */
export interface UpdateBadge {
  kind: 'hidden' | 'available' | 'downloading' | 'readyToInstall';
  version?: string;
  /** While downloading. */
  percent?: number;
  /** In both languages. */
  releaseNotes?: string;
}

/** A check that the user asked for. */
export type ManualUpdateCheck =
  { kind: 'idle' | 'checking' | 'upToDate' } | { kind: 'failed'; reason: UpdateErrorKind };

/** What becomes of the badge with a notice. Notices of a download don't name its version again. */
export function reduceUpdateBadge(badge: UpdateBadge, notice: UpdateStatus): UpdateBadge {
  const { kind, version, releaseNotes } = badge;
  switch (notice.state) {
    case 'available': {
      const isUnderWay = kind === 'downloading' || kind === 'readyToInstall';
      if (isUnderWay && version === notice.version) return badge;
      return { kind: 'available', version: notice.version, releaseNotes: notice.releaseNotes };
    }
    case 'downloading':
      return { kind: 'downloading', percent: notice.percent, version, releaseNotes };
    case 'downloaded':
      return { kind: 'readyToInstall', version: notice.version, releaseNotes };
    case 'up-to-date':
      return badge;
    case 'error':
      return kind === 'readyToInstall' ? badge : { kind: 'hidden' };
  }
}
