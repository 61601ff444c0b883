/*
 * Describes the pose properties for the panel: their labels, order, slider ranges and steps.
 * KeyframeSection builds its rows from this table and uses isSpatial to skip those that need
 * depth.
 */
import type { EffectPoseProperty } from '#board-kit/effects/effectDocument.ts';

export interface EffectChannel {
  key: EffectPoseProperty;
  label: string;
  /** Range of the slider; values outside it can be typed. */
  low: number;
  high: number;
  /**
   * Used by both the slider and the number field: hundredths for most properties, whole degrees
   * for rotation.
   */
  step: number;
}

/** The pose's properties in the order of the panel. */
export const effectChannels: readonly EffectChannel[] = [
  { key: 'x', label: 'موقعیت X', low: -3, high: 3, step: 0.01 },
  { key: 'y', label: 'موقعیت Y', low: -3, high: 3, step: 0.01 },
  { key: 'z', label: 'موقعیت Z', low: -3, high: 3, step: 0.01 },
  { key: 'size', label: 'اندازهٔ کلی', low: 0, high: 4, step: 0.01 },
  { key: 'scaleX', label: 'مقیاس X', low: 0, high: 3, step: 0.01 },
  { key: 'scaleY', label: 'مقیاس Y', low: 0, high: 3, step: 0.01 },
  { key: 'rotationX', label: 'چرخش X', low: -180, high: 180, step: 1 },
  { key: 'rotationY', label: 'چرخش Y', low: -180, high: 180, step: 1 },
  { key: 'rotation', label: 'چرخش Z', low: -180, high: 180, step: 1 },
  { key: 'opacity', label: 'Opacity · کدری', low: 0, high: 1, step: 0.01 },
];

/**
 * The plain rotation is absent because it turns around Z, which a flat effect still allows.
 */
const spatialProperties: readonly EffectPoseProperty[] = ['z', 'rotationX', 'rotationY'];

export const isSpatial = ({ key }: EffectChannel) => spatialProperties.includes(key);
