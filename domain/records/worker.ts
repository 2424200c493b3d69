/** Somebody who can be credited with a sale. */
export interface WorkerChoice {
  id: number;
  name: string;
  /** The signed-in user's own. */
  mine: boolean;
}
