import { afterEach, describe, expect, it, vi } from 'vitest';
import { createServices, fakeLocalStore } from '../testing.ts';
import { ClientConfigService } from './client-config-service.ts';
import { DEFAULT_CONFIG, readClientConfig } from './client-config.ts';

describe('client configuration', () => {
  afterEach(() => void vi.unstubAllGlobals());

  it.each([
    ['nothing', null, ['client.config.json']],
    ['a list', [], ['client.config.json']],
    ['an empty object', {}, []],
    [
      'wrong members',
      { appName: 5, colors: { primary: 'red' }, defaultSupervisorPin: '12' },
      ['appName', 'primary', 'defaultSupervisorPin'],
    ],
    ['a wrong section', { features: 'all' }, ['features']],
  ])('starts with defaults for %s', (_name, json, faults) => {
    const read = readClientConfig(json);
    expect(read.faults).toEqual(faults);
    expect(read.config).toEqual(DEFAULT_CONFIG);
  });

  it.each([
    ['https://example.org/apps/', true],
    ['http://localhost:5000/', true],
    ['http://example.org/', false],
    ['https://example.org/apps', false],
    ['https://example.org@evil.org/', false],
  ])('phones get their app from %s: %s', (downloadOrigin, isAccepted) => {
    const { config, faults } = readClientConfig({ downloadOrigin });
    expect(config.downloadOrigin).toBe(isAccepted ? downloadOrigin : undefined);
    expect(faults).toEqual(isAccepted ? [] : ['downloadOrigin']);
  });

  it('starts when the file is damaged or missing', async () => {
    fakeLocalStore();
    vi.stubGlobal('fetch', async () => new Response('{"appName":'));
    const config = createServices().get(ClientConfigService);
    await config.load();
    expect([config.get().appName, config.faults()]).toEqual(['Sarvo', ['client.config.json']]);
  });

  it('knows what a kind of shop always has, and follows switches', async () => {
    fakeLocalStore();
    vi.stubGlobal('fetch', async () =>
      Response.json({ storeType: ' Barber ', features: { tableOrders: true } }),
    );
    const config = createServices().get(ClientConfigService);
    const changes = vi.fn();
    config.configChanged.subscribe(changes);
    await config.load();
    const isOn = () =>
      (['appointments', 'tableOrders', 'shifts'] as const).map(key => config.isFeatureEnabled(key));
    expect(isOn()).toEqual([true, false, false]);
    config.setFeature('shifts', true);
    config.setFeature('shifts', true);
    expect([isOn()[2], changes.mock.calls.length]).toEqual([true, 2]);
  });
});
