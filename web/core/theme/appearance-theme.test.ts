import { describe, expect, it } from 'vitest';
import {
  BUILT_IN_DEFAULT,
  CLASSIC_PRESET,
  parseStored,
  resolveTheme,
  sanitise,
  toCssVars,
  toPersistable,
} from './appearance-theme.ts';

describe('appearance theme', () => {
  it.each([
    [
      { surfaceOpacity: 0.2, blurPx: 35, radiusPx: -3 },
      { surfaceOpacity: 0.5, blurPx: 20, radiusPx: 0 },
    ],
    [{ blurPx: '5', radiusPx: NaN, mode: 'dark', primary: '#abc', accent: 'ABCDEF' }, {}],
    [
      { accent: '#ABCDEF', mode: 'classic' },
      { accent: '#ABCDEF', mode: 'classic' },
    ],
    [null, {}],
  ])('keeps of %j only %j', (value, expected) => {
    expect(sanitise(value)).toEqual(expected);
  });

  it.each([undefined, '', 'no json', '[]', '{"primary":"red"}', 'null'])('finds no theme in %j', text => {
    expect(parseStored(text)).toBeNull();
  });

  it('lays the user over the shop over the default', () => {
    const baseline = { primary: '#111111', accent: '#222222' };
    expect(resolveTheme({})).toEqual(BUILT_IN_DEFAULT);
    expect(resolveTheme({ baseline, user: { accent: '#333333' } })).toEqual({
      ...BUILT_IN_DEFAULT,
      primary: '#111111',
      accent: '#333333',
    });
  });

  it('keeps the custom values while the classic look is on', () => {
    const user = { mode: 'classic', primary: '#111111' } as const;
    expect(resolveTheme({ user })).toEqual(CLASSIC_PRESET);
    expect(toCssVars(resolveTheme({ user }))['--gradient-primary']).toBe('#334155');
    const stored = toPersistable({ user });
    expect(stored).toEqual({ ...BUILT_IN_DEFAULT, mode: 'classic', primary: '#111111' });
    expect(resolveTheme({ user: { ...stored, mode: 'custom' } }).primary).toBe('#111111');
  });
});
