export type PinAction = 'unlock' | 'changeServer';

/**
 * What the program around the screens offers: the desktop host, a terminal's host or the phone app. Each offers a part
 * of it, so every operation is tested before it is used. A plain browser has none.
 */
export interface HostBridge {
  apiBaseUrl?: string;
  appVersion?: string;
  mode?: string;
  platform?: string;
  terminalName?: string;
  signalPainted?(): unknown;
  onRequestPin?(callback: (action: PinAction) => void): void;
  reportPinResult?(action: PinAction, success: boolean): void;
  onUnlockManagerModeRequest?(callback: () => void): void;
}

declare global {
  var sarvo: HostBridge | undefined;
}

export const hostBridge = (): HostBridge | undefined => globalThis.sarvo;
