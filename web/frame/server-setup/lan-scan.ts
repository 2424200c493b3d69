import { handshakeVerdict } from '../../core/environment/server-connect.ts';
import { type HandshakeAnswer } from './shake-hands.ts';

/** How a phone finds the shop's server among all addresses of its network. */

export interface ScanCandidate {
  host: string;
  port: number;
}

export type ProbeOutcome = 'ready' | 'serverTooOld' | 'notSarvo';

export interface ScanHit extends ScanCandidate {
  outcome: Exclude<ProbeOutcome, 'notSarvo'>;
}

/** An address of the phone, as its shell tells it. */
interface LocalAddress {
  ip?: unknown;
  iface?: unknown;
}

/** Where the desktop host may start the server. */
const PORTS = [8080, 8081, 8082, 8083, 8084];
const AT_ONCE = 32;
const LAST_HOST = 254;

/** The first three groups of an IPv4 address. */
function subnetOf(ip: string): string | null {
  const groups = ip.trim().split('.');
  const isAddress = groups.length === 4 && groups.every(group => /^\d{1,3}$/.test(group) && +group <= 255);
  return isAddress ? groups.slice(0, 3).join('.') : null;
}

function isPrivate(ip: unknown): ip is string {
  const subnet = typeof ip === 'string' && subnetOf(ip);
  if (!subnet) return false;
  const [first, second] = subnet.split('.').map(Number);
  return first === 10 || (first === 172 && second >= 16 && second <= 31) || (first === 192 && second === 168);
}

/** The phone's address in the shop's network: Wi-Fi rather than anything else. */
export function pickLocalIp(addresses: unknown): string | null {
  if (!Array.isArray(addresses)) return null;
  const local = (addresses as (LocalAddress | null)[]).filter(address => isPrivate(address?.ip));
  const wifi = local.find(address => /^wlan/i.test(String(address?.iface)));
  return ((wifi ?? local[0])?.ip as string | undefined) ?? null;
}

/** The saved server first, then every neighbour on the likeliest port, then on the next one. */
export function scanPlan(selfIp: string | null, saved?: ScanCandidate | null): ScanCandidate[] {
  const plan = new Map<string, ScanCandidate>();
  const add = (host: string, port: number) => plan.set(`${host}:${port}`, { host, port });

  if (saved?.host.trim() && saved.port) add(saved.host.trim(), saved.port);
  const subnet = selfIp && subnetOf(selfIp);
  if (!subnet) return [...plan.values()];
  const own = Number(selfIp.trim().split('.')[3]);
  for (const port of PORTS) {
    for (let host = 1; host <= LAST_HOST; host++) {
      if (host !== own) add(`${subnet}.${host}`, port);
    }
  }
  return [...plan.values()];
}

export function probeOutcome(answer: HandshakeAnswer): ProbeOutcome {
  const { reason } = handshakeVerdict(answer);
  if (reason === 'ok') return 'ready';
  return reason === 'serverTooOld' ? reason : 'notSarvo';
}

export interface ScanOptions {
  onProgress?: (done: number, total: number) => void;
  isCancelled?: () => boolean;
}

/** Asks many at once, and ends with the first group in which a server answered. */
export async function runScan(
  plan: readonly ScanCandidate[],
  probe: (candidate: ScanCandidate) => Promise<ProbeOutcome>,
  { onProgress, isCancelled }: ScanOptions = {},
): Promise<ScanHit | null> {
  for (let start = 0; start < plan.length; start += AT_ONCE) {
    if (isCancelled?.()) return null;
    const group = plan.slice(start, start + AT_ONCE);
    const outcomes = await Promise.all(
      group.map(candidate => probe(candidate).catch(() => 'notSarvo' as const)),
    );
    onProgress?.(start + group.length, plan.length);
    for (const outcome of ['ready', 'serverTooOld'] as const) {
      const found = group[outcomes.indexOf(outcome)];
      if (found) return { ...found, outcome };
    }
  }
  return null;
}
