import {
  clampPoseValue,
  type EffectKeyframe,
  type EffectLayer,
  type EffectPose,
  type EffectPoseProperty,
  effectPoseProperties,
} from './effectDocument.ts';

type Frames = readonly EffectKeyframe[];

export const frameHasValues = (frame: EffectKeyframe): boolean =>
  effectPoseProperties.some((property) => frame[property] !== undefined);

/** The first and the last frame determine when the layer is visible, so they are kept even without values. */
const isBound = (frames: Frames, frame: EffectKeyframe) => frame === frames[0] || frame === frames.at(-1);

export function setEffectKey(frames: Frames, ms: number, values: Partial<EffectPose>): EffectKeyframe[] {
  const known = frames.find((frame) => frame.ms === ms);
  const others = frames.filter((frame) => frame !== known);
  return [...others, { ...known, ...values, ms }].sort((a, b) => a.ms - b.ms);
}

export const removeEffectKey = (frames: Frames, ms: number): EffectKeyframe[] =>
  frames.flatMap((frame) => {
    if (frame.ms !== ms) return frame;
    return isBound(frames, frame) ? { ms } : [];
  });

export const removeKeyProperty = (
  frames: Frames,
  ms: number,
  property: EffectPoseProperty,
): EffectKeyframe[] =>
  frames.flatMap((frame) => {
    if (frame.ms !== ms) return frame;
    const { [property]: _, ...rest } = frame;
    const changed: EffectKeyframe = { ...rest, ms };
    return isBound(frames, frame) || frameHasValues(changed) ? changed : [];
  });

/** Smaller changes are caused by rounding in the editor's fields. */
const leastChange = 0.000001;

/** Splits an edit into values that are keyed automatically and values that are only previewed. */
export function splitPoseEdit(layer: EffectLayer, pose: EffectPose, edited: Partial<EffectPose>) {
  const keyed: Partial<EffectPose> = {};
  const preview: Partial<EffectPose> = {};
  for (const property of effectPoseProperties) {
    const wanted = edited[property];
    if (wanted === undefined || !Number.isFinite(wanted)) continue;
    const value = clampPoseValue(property, wanted);
    if (Math.abs(value - pose[property]) < leastChange) continue;
    (layer.autoKey.includes(property) ? keyed : preview)[property] = value;
  }
  return { keyed, preview };
}
