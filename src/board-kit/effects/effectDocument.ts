/** Pose properties in their fixed order, with their default values. */
export const effectPoseDefaults = {
  x: 0,
  y: 0,
  z: 0,
  /** Width of the picture before `scaleX`. */
  size: 1,
  scaleX: 1,
  scaleY: 1,
  /** Degrees, like all rotations. */
  rotationX: 0,
  rotationY: 0,
  /** Around Z, counter-clockwise. */
  rotation: 0,
  opacity: 1,
};

export type EffectPose = typeof effectPoseDefaults;
export type EffectPoseProperty = keyof EffectPose;

export const effectPoseProperties: readonly EffectPoseProperty[] = [
  'x',
  'y',
  'z',
  'size',
  'scaleX',
  'scaleY',
  'rotationX',
  'rotationY',
  'rotation',
  'opacity',
];

export const effectFacingAxes = ['x', 'y', 'z'] as const;
export type EffectFacingAxis = (typeof effectFacingAxes)[number];

/** Values at one time; missing properties are interpolated between their own keys. */
export interface EffectKeyframe extends Partial<EffectPose> {
  /** Milliseconds since the start of the effect. */
  ms: number;
}

/** One animated picture. */
export interface EffectLayer {
  name: string;
  /** Key in the document's `images`. */
  image: string;
  /** The picture is a sprite sheet of equal cells. */
  columns: number;
  rows: number;
  /** "#rrggbb"; multiplied with the picture. */
  color: string;
  blend: 'normal' | 'add';
  /** Axes around which the layer turns towards the camera. */
  facingAxes: EffectFacingAxis[];
  /** The picture's origin as a fraction of its width; 0.5 by default. */
  pivotX?: number;
  /** Wraps the picture around an open cylinder. */
  geometry?: 'cylinder';
  /** For the editor: properties that get a key whenever they are changed. */
  autoKey: EffectPoseProperty[];
  /** Values at the first frame, before keys apply. */
  base: EffectPose;
  /** Sorted by time, without duplicates; the layer is visible from the first to the last one. */
  frames: EffectKeyframe[];
}

export interface EffectDocument {
  format: 'nuvaro.effect.v3';
  /** Drawn flat, or placed in a 3D scene. */
  space: '2d' | '3d';
  id: string;
  name: string;
  /** Slug of the game, or "general". */
  game: string;
  /** Description of where and when it plays. */
  trigger: string;
  /** Description of how it is played. */
  playback: string;
  durationMs: number;
  /** Base64 data URLs by picture id. */
  images: Record<string, string>;
  layers: EffectLayer[];
}

export const effectPlaybackRules =
  'Play once at the trigger. Time is milliseconds. Interpolate each property independently and linearly from layer.base at the first frame through its explicit keys; hold the last value. A key at the first frame overrides base. Visible from first to last frame. XY image planes, Y up; 2d ignores Z and X/Y rotations. In 3d, geometry cylinder wraps the image around an open cylinder aligned with local Y. In 3d, aim the layer toward the camera from its pivot using only the rotations enabled in facingAxes. Y turns toward the XZ projection, X tilts toward the YZ projection after Y, and Z aligns the image up direction with camera up projected into the plane. Orthographic views aim along the reverse view direction. Apply the authored XYZ rotation in local space after camera facing. Angles are in degrees and rotation is Z. Width = size * scaleX, height = size * cell aspect (height/width) * scaleY. A cylinder uses the width as its diameter. pivotX anchors the image at a horizontal fraction of its width (default 0.5). Atlas cells advance evenly between first and last frame, top left row-major. Composite in layer order with the specified tint, opacity and blend. autoKey is editor metadata.';

export function clampPoseValue(property: EffectPoseProperty, value: number): number {
  if (property === 'opacity') return Math.min(1, Math.max(0, value));
  const isSize = property === 'size' || property === 'scaleX' || property === 'scaleY';
  return isSize ? Math.max(0, value) : value;
}
