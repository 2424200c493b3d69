import { DestroyRef, type OutputEmitterRef, inject, signal } from '@angular/core';
import { type Observable } from 'rxjs';
import { errorText } from '../../../core/http/api-error.ts';
import { Sending } from '../../../core/http/sending.ts';

interface RecordingDialog {
  saved: OutputEmitterRef<void>;
  closed: OutputEmitterRef<void>;
}

/**
 * How a dialog records something: typed, confirmed, sent. Success shows for a moment before the dialog closes; a failure
 * leads back to the form with all that was typed.
 */
export class Recording {
  readonly step = signal<'form' | 'confirm' | 'done'>('form');
  readonly sending = new Sending();

  private readonly dialog: RecordingDialog;
  private readonly successShownFor: number;
  private readonly destroyRef = inject(DestroyRef);

  constructor(dialog: RecordingDialog, successShownFor = 1800) {
    this.dialog = dialog;
    this.successShownFor = successShownFor;
  }

  confirm(): void {
    this.sending.error.set('');
    this.step.set('confirm');
  }

  send(request: Observable<unknown>, failure: string): void {
    this.sending.send(
      request,
      () => this.succeed(),
      error => {
        this.step.set('form');
        return errorText(error, failure);
      },
    );
  }

  private succeed(): void {
    if (this.destroyRef.destroyed) return;
    this.step.set('done');
    this.dialog.saved.emit();
    const timer = setTimeout(() => this.dialog.closed.emit(), this.successShownFor);
    this.destroyRef.onDestroy(() => clearTimeout(timer));
  }
}
