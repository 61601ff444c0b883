import { isIos } from '#media/platform.ts';

export type GraphicsQuality = 'high' | 'medium' | 'optimized';

/** "auto" is a user's choice, never an effective quality. */
export type GraphicsChoice = 'auto' | GraphicsQuality;

/** Rendering settings of boards for one quality. */
export interface GraphicsProfile {
  shadows: boolean;
  /** Width and height of every shadow map in pixels. */
  shadowMapSize: number;
  /** Device pixel ratio of the canvas. */
  dpr: number;
  antialias: boolean;
  postFx: 'full' | 'lite' | 'off';
  discoLightCount: number;
  scanBeams: boolean;
  backdropBlur: boolean;
  /** Lowest resolution factor that adaptive performance may drop to. */
  performanceMin: number;
  /** Brighter fill light instead of shadows. */
  boostFillLight: boolean;
  groundSegments: number;
}

export const defaultGraphicsQuality = (): GraphicsQuality => 'high';

export const isGraphicsQuality = (value: unknown): value is GraphicsQuality =>
  value === 'high' || value === 'medium' || value === 'optimized';

export const graphicsQualityShortLabels: Record<GraphicsQuality, string> = {
  high: 'بالا',
  medium: 'متوسط',
  optimized: 'پایین',
};

export const graphicsQualityLongLabels: Record<GraphicsQuality, string> = {
  high: 'کیفیت بالا',
  medium: 'کیفیت متوسط',
  optimized: 'کیفیت پایین',
};

export const graphicsQualityOptions: readonly { id: GraphicsChoice; label: string }[] = [
  { id: 'auto', label: 'خودکار' },
  { id: 'high', label: graphicsQualityShortLabels.high },
  { id: 'medium', label: graphicsQualityShortLabels.medium },
  { id: 'optimized', label: graphicsQualityShortLabels.optimized },
];

export const graphicsQualityPresets: Record<GraphicsQuality, Omit<GraphicsProfile, 'dpr'>> = {
  high: {
    shadows: true,
    shadowMapSize: 1024,
    antialias: true,
    postFx: 'full',
    discoLightCount: 6,
    scanBeams: true,
    backdropBlur: true,
    performanceMin: 0.8,
    boostFillLight: false,
    groundSegments: 64,
  },
  medium: {
    shadows: true,
    shadowMapSize: 512,
    antialias: false,
    postFx: 'lite',
    discoLightCount: 3,
    scanBeams: true,
    backdropBlur: false,
    performanceMin: 0.65,
    boostFillLight: false,
    groundSegments: 32,
  },
  optimized: {
    shadows: false,
    shadowMapSize: 256,
    antialias: false,
    postFx: 'off',
    discoLightCount: 2,
    scanBeams: false,
    backdropBlur: false,
    performanceMin: 0.5,
    boostFillLight: true,
    groundSegments: 16,
  },
};

/** Highest pixel ratio of the 3D canvases. */
export const graphicsDprCaps: Record<GraphicsQuality, number> = { high: 1.75, medium: 1.35, optimized: 1 };

/** Device pixel ratio before the cap; 2D boards use it. */
export function getRenderDpr(quality: GraphicsQuality): number {
  const ratio = globalThis.window?.devicePixelRatio || 1;
  if (quality === 'optimized') return 1;
  if (quality === 'medium') return Math.min(ratio, 1.5);
  return globalThis.window && isIos() ? Math.min(ratio, 2) : ratio;
}

export const getGraphicsProfile = (quality: GraphicsQuality): GraphicsProfile => ({
  ...graphicsQualityPresets[quality],
  dpr: Math.min(getRenderDpr(quality), graphicsDprCaps[quality]),
});

/** Frame rate measurement of a new board: a warm-up, then a window that ends after enough frames or time. */
export const GRAPHICS_PROBE_WARMUP_MS = 400;
export const GRAPHICS_PROBE_MIN_MS = 800;
export const GRAPHICS_PROBE_MAX_MS = 2000;
export const GRAPHICS_PROBE_MIN_FRAMES = 12;

export function qualityForFps(fps: number): GraphicsQuality {
  if (!Number.isFinite(fps) || fps < 20) return 'optimized';
  return fps < 50 ? 'medium' : 'high';
}
