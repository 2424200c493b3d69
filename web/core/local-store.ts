/** The browser's store, which may be missing, full or hold anything. Nothing here throws. */
export const localStore = {
  text(key: string): string | null {
    try {
      return localStorage.getItem(key);
    } catch {
      return null;
    }
  },

  /** The stored JSON value, if `isValid` accepts it. */
  read<T>(key: string, isValid: (value: unknown) => value is T): T | null {
    try {
      const value: unknown = JSON.parse(localStorage.getItem(key) ?? 'null');
      return isValid(value) ? value : null;
    } catch {
      return null;
    }
  },

  /** Stores a text as it is and anything else as JSON; false when the store refuses. */
  write(key: string, value: unknown): boolean {
    try {
      localStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value));
      return true;
    } catch {
      return false;
    }
  },

  /** Whether it still takes as much as a sale or two need. */
  hasRoom(): boolean {
    const isTaken = localStore.write('sarvo_room', ' '.repeat(5000));
    localStore.remove('sarvo_room');
    return isTaken;
  },

  remove(key: string): void {
    try {
      localStorage.removeItem(key);
    } catch {
      // A store that can't be reached holds nothing either.
    }
  },
};
