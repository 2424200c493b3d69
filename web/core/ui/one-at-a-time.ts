/** Tasks given to the returned function run one after another, in order; a failed one doesn't stop the next. */
export function oneAtATime(): <T>(task: () => Promise<T>) => Promise<T> {
  let last: Promise<unknown> = Promise.resolve();
  return task => {
    const run = last.then(task, task);
    last = run;
    return run;
  };
}
