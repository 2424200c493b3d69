import { platformKind } from '../../core/environment/environment.ts';

/** A phone or tablet: in the phone app always, inside the desktop host never. */
export function isMobileDevice(): boolean {
  const platform = platformKind();
  if (platform !== 'browser') return platform === 'android';
  return matchMedia('(pointer: coarse)').matches && navigator.maxTouchPoints > 0;
}
