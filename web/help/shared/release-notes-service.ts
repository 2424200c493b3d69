import { Injectable } from '@angular/core';

/** What is new in the running version, from the file that each release brings with it. */
@Injectable({ providedIn: 'root' })
export class ReleaseNotesService {
  private file?: Promise<Record<string, unknown>>;

  /** Empty when nobody knows. */
  async appVersion(): Promise<string> {
    const { version } = await (this.file ??= readNotes());
    return typeof version === 'string' ? version : '';
  }
}

async function readNotes(): Promise<Record<string, unknown>> {
  try {
    const answer = await fetch('assets/release-notes.json');
    const notes: unknown = await answer.json();
    return typeof notes === 'object' && notes !== null ? { ...notes } : {};
  } catch {
    return {};
  }
}
