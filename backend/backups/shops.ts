import { readSettings, saveSettings } from '../core/settings.ts';

const readIdentity = () => readSettings('identity', { id: '', former: [] as string[] });

/** The names of the shop and of those whose data were here before. */
export function presentShops(): string[] {
  const { id, former } = readIdentity();
  return [id, ...former];
}

/** Tills still hold what they sold in those. */
export function rememberShops(shops: readonly string[]): void {
  const { id, former } = readIdentity();
  const others = new Set([...former, ...shops]);
  others.delete(id);
  saveSettings('identity', { id, former: [...others] });
}
