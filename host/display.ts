import type { StartupPhase } from './supervision/startup-phase.ts';
import type { Message } from './texts.ts';

/** Where the user sees the start and the screens: windows, or without a display the terminal. */
export interface Display {
  showPhase(phase: StartupPhase): void;
  /** Tells something that the user should know before the start goes on, and resolves when it may. */
  showNotice(text: Message): Promise<void>;
  /** Tells why the application can't go on. */
  showFault(text: Message): void;
  /** Opens the screens, or opens them anew where they were loaded before `dataReplacedAt`. */
  showScreens(baseUrl: string, dataReplacedAt?: number): void;
  bringForward(): void;
  close(): Promise<void>;
}

/** For a computer without a display or a browser: the screens are opened in a browser elsewhere. */
export function terminalDisplay(quit: (exitCode: number) => void): Display {
  const print = ([en, ar]: Message) => console.error(`${en}\n${ar}`);
  let shown = '';
  return {
    showPhase() {},
    showNotice: async text => print(text),
    showFault(text) {
      print(text);
      quit(1);
    },
    showScreens(baseUrl) {
      if (shown !== baseUrl) console.log(`\nSarvo is running. Open it in a browser:\n\n  ${baseUrl}/\n`);
      shown = baseUrl;
    },
    bringForward() {},
    close: async () => {},
  };
}
