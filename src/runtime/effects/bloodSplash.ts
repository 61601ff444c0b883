import { gameMediaUrl } from '#runtime/media/gameMediaUrl.ts';

export const bloodSplashConfig = {
  /** A model that faces +z. */
  url: gameMediaUrl('src/features/game/table-arena/download/3d-models/blood-fx.glb'),
  durationMs: 1350,
  /** Parts of the time at which a copy with keys samples the curve. */
  stops: [0, 0.22, 0.45, 1],
  /** Colours the model's pictures. */
  tint: '#ffffff',
} as const;

const [, grownAt, fadesFrom] = bloodSplashConfig.stops;

/** Size and opacity at a time since the hit. */
export function bloodSplashCurve(ms: number): { scale: number; opacity: number } {
  const part = Math.min(1, Math.max(0, ms / bloodSplashConfig.durationMs));
  return {
    scale: 0.38 + 0.55 * Math.min(1, part / grownAt),
    opacity: Math.min(1, (1 - part) / (1 - fadesFrom)),
  };
}
