import { DOCUMENT, Injectable, inject, signal } from '@angular/core';
import { type Observable, Subject } from 'rxjs';
import { normalizeStoreType } from '../../../domain/store-types.ts';
import { simulateTerminal } from '../environment/environment.ts';
import { type ClientConfig, DEFAULT_CONFIG, readClientConfig } from './client-config.ts';
import { type FeatureKey } from './features.ts';

/** What some kinds of shop always or never have, whatever the build's switches say. */
const fixedFeatures: Readonly<Record<string, Partial<Record<FeatureKey, boolean>>>> = {
  barber: { commissions: true, appointments: true, tableOrders: false },
  gym: { subscriptions: true },
};

/** The running configuration of this build. Views follow its changes by themselves. */
@Injectable({ providedIn: 'root' })
export class ClientConfigService {
  private readonly document = inject(DOCUMENT);
  private readonly config = signal<ClientConfig>(DEFAULT_CONFIG);
  private readonly changes = new Subject<void>();

  readonly configChanged: Observable<void> = this.changes;
  /** The members of the file that couldn't be used. */
  readonly faults = signal<readonly string[]>([]);

  /** Reads client.config.json. Without a usable one the screens start with the defaults. */
  async load(): Promise<void> {
    const { config, faults } = readClientConfig(await fetchConfig());
    this.faults.set(faults);
    simulateTerminal(config.simulateTerminal);
    this.document.querySelector('link[rel="icon"]')?.setAttribute('href', config.favicon);
    this.apply(config);
  }

  get(): ClientConfig {
    return this.config();
  }

  isFeatureEnabled(key: FeatureKey): boolean {
    const { features, storeType } = this.config();
    return fixedFeatures[normalizeStoreType(storeType)]?.[key] ?? !!features[key];
  }

  /** Changes a switch until the screens start again. */
  setFeature(key: FeatureKey, value: boolean): void {
    const { features } = this.config();
    if (features[key] !== value) this.apply({ ...this.config(), features: { ...features, [key]: value } });
  }

  setAppName(name: string): void {
    const appName = name.trim();
    if (!appName || appName === this.config().appName) return;
    this.config.update(config => ({ ...config, appName }));
    this.document.title = appName;
  }

  isGym(): boolean {
    return normalizeStoreType(this.config().storeType) === 'gym';
  }

  isFoodShop(): boolean {
    return ['cafe', 'restaurant'].includes(normalizeStoreType(this.config().storeType));
  }

  private apply(config: ClientConfig): void {
    this.config.set(config);
    this.document.title = config.appName;
    this.changes.next();
  }
}

async function fetchConfig(): Promise<unknown> {
  try {
    const answer = await fetch('assets/client.config.json', { cache: 'no-cache' });
    return answer.ok ? await answer.json() : null;
  } catch {
    return null;
  }
}
