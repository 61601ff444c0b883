import { gameMediaUrl } from '#media/gameMediaUrl.ts';

export const bloodSplashConfig = {
  /** A model that faces +z. */
  url: gameMediaUrl('src/features/game/table-arena/download/3d-models/blood-fx.glb'),
  durationMs: 1350,
  /** Fractions of the duration at which exported keyframes sample the curve. */
  stops: [0, 0.22, 0.45, 1],
  /** Multiplied with the model's textures. */
  tint: '#ffffff',
} as const;

const [, grownAt, fadesFrom] = bloodSplashConfig.stops;

/** Size and opacity, by milliseconds since the hit. */
export function bloodSplashCurve(ms: number): { scale: number; opacity: number } {
  const part = Math.min(1, Math.max(0, ms / bloodSplashConfig.durationMs));
  return {
    scale: 0.38 + 0.55 * Math.min(1, part / grownAt),
    opacity: Math.min(1, (1 - part) / (1 - fadesFrom)),
  };
}
