/** A till or phone that works on the shop's server. */
export interface TerminalDevice {
  id: number;
  name: string;
  kind: 'pc' | 'mobile';
  lastSeenAt: string;
}

export interface TerminalDeviceList {
  devices: TerminalDevice[];
  used: number;
}

/** What is typed into a new till to connect it. */
export interface ServerInfo {
  ipAddresses: string[];
  port: number;
}
