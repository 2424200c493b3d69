import { type WritableSignal, signal } from '@angular/core';
import { type Outcome } from '../screen/card-work.ts';

/** Something that can be done once at a time. What became of it stays to be read until the next action beside it. */
export class Action {
  readonly isBusy = signal(false);
  private readonly message: WritableSignal<Outcome | null>;

  constructor(message: WritableSignal<Outcome | null>) {
    this.message = message;
  }

  /** `task` answers what to tell, nothing when there is nothing to say. */
  async run(
    task: () => Promise<Outcome | string | void>,
    explain: (error: unknown) => string,
  ): Promise<void> {
    if (this.isBusy()) return;
    this.isBusy.set(true);
    this.message.set(null);
    try {
      const outcome = await task();
      this.message.set(typeof outcome === 'string' ? { text: outcome, isError: false } : (outcome ?? null));
    } catch (error) {
      this.message.set({ text: explain(error), isError: true });
    }
    this.isBusy.set(false);
  }
}
