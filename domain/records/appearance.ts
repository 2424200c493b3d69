/** How a user wants the screens to look. The colours are kept in classic mode too. */
export interface AppearanceSettings {
  mode: 'classic' | 'custom';
  primary: string;
  accent: string;
  surfaceOpacity: number;
  blurPx: number;
  radiusPx: number;
}
