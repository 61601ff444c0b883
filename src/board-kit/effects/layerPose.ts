import { type EffectLayer, type EffectPose, effectPoseProperties } from './effectDocument.ts';

const boundsOf = ({ frames }: EffectLayer) => ({ first: frames[0]?.ms ?? 0, last: frames.at(-1)?.ms ?? 0 });

/** The layer's pose at a time: each property is interpolated linearly between its keys and keeps its last value. */
export function evaluateLayerPose(layer: EffectLayer, ms: number): EffectPose {
  const pose = { ...layer.base };
  for (const property of effectPoseProperties) {
    let anchor = boundsOf(layer).first;
    for (const frame of layer.frames) {
      const value = frame[property];
      if (value === undefined) continue;
      if (frame.ms >= ms) {
        const part = frame.ms === anchor ? 1 : Math.max(0, ms - anchor) / (frame.ms - anchor);
        pose[property] += (value - pose[property]) * part;
        break;
      }
      pose[property] = value;
      anchor = frame.ms;
    }
  }
  return pose;
}

export function isLayerVisible(layer: EffectLayer, ms: number): boolean {
  const { first, last } = boundsOf(layer);
  return first <= ms && ms <= last;
}

/** The sprite sheet's cell at a time, counted from the top left. */
export function findLayerCell(layer: EffectLayer, ms: number): { column: number; row: number } {
  const { first, last } = boundsOf(layer);
  const { columns, rows } = layer;
  const part = (ms - first) / Math.max(1, last - first);
  const cell = Math.min(columns * rows - 1, Math.floor(part * columns * rows));
  return { column: cell % columns, row: Math.floor(cell / columns) };
}
