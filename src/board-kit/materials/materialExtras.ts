/*
 * Stores texture settings and galaxy roles in a material's userData and turns them into a plan for
 * the shader patch. Values found there are checked before use, and unusable ones give null,
 * undefined or an empty list instead of an error. planPatch then joins the animations and
 * camera-facing slots that the material can support, while the write functions change the extras
 * alone and leave the shader to the caller.
 */
import type { Material } from 'three';
import { canPatchTextureSlot, textureSlots } from './textureSlots.ts';

/**
 * These names are the stored format: extras written under one of them are no longer found once it
 * is renamed.
 */
const cameraFacingKey = 'nuvaroCameraFacingTextures';
const motionKey = 'nuvaroCameraFacingTextureMotion';
const animationsKey = 'nuvaroTextureAnimations';
const galaxyKey = 'nuvaroGalaxyProjection';
/** Older key in the extras for waves on both textures of a body of water. */
const aquaWaveKey = 'nuvaroAquaWave';
const aquaWaveSlots = ['map', 'emissiveMap'];

/**
 * The numbers are written into the shader text, and the keys also serve as the list of valid
 * presets in isPreset.
 */
export const textureAnimationCodes = {
  wave: 1,
  'zoom-in': 2,
  'zoom-out': 3,
  'zoom-in-out': 4,
  'pan-horizontal': 5,
  'pan-vertical': 6,
} as const;

export type TextureAnimation = keyof typeof textureAnimationCodes;
export type TextureAnimationPreset = TextureAnimation | 'none';

/** Horizontal oscillation of a texture that faces the camera. */
export interface Sway {
  /** Largest offset in texture widths. */
  amplitude: number;
  /** Seconds. */
  period: number;
}

/** Galaxy body and bandage in one material. */
interface CombinedGalaxy {
  role: 'combined';
  center: [number, number, number];
  height: number;
  aspect: number;
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
/**
 * Number.isFinite does not convert its argument, so the string "3" is rejected along with NaN and
 * infinity.
 */
const isPositive = (value: unknown): value is number => Number.isFinite(value) && Number(value) > 0;
/**
 * Object.hasOwn keeps inherited names such as "toString" from passing as presets.
 */
const isPreset = (value: unknown): value is TextureAnimationPreset =>
  typeof value === 'string' && (value === 'none' || Object.hasOwn(textureAnimationCodes, value));

const read = (material: Material, key: string): unknown =>
  Object.hasOwn(material.userData, key) ? material.userData[key] : undefined;

/** Value in the material's extras for one texture slot. */
function readSlot(material: Material, key: string, slot: string): unknown {
  const values = read(material, key);
  return isRecord(values) && Object.hasOwn(values, slot) ? values[slot] : undefined;
}

export function listCameraFacingSlots(material: Material): string[] {
  const text = read(material, cameraFacingKey);
  if (typeof text !== 'string') return [];
  // Repeated spaces, duplicates and unknown names drop out: " map  emissiveMap map nonsense" gives
  // emissiveMap and map. Sorting makes equal sets give equal shader cache keys.
  return [...new Set(text.split(' '))].filter((slot) => textureSlots.has(slot)).sort();
}

/** `fallback` is used for materials whose extras do not mention it. */
export const isCameraFacingSlot = (material: Material, slot: string, fallback = false): boolean =>
  Object.hasOwn(material.userData, cameraFacingKey)
    ? listCameraFacingSlots(material).includes(slot)
    : fallback;

/**
 * Removing the last slot leaves an empty string rather than deleting the key, so
 * isCameraFacingSlot still sees a setting and does not use its fallback.
 */
export function writeCameraFacingSlot(material: Material, slot: string, isFacing: boolean) {
  const others = listCameraFacingSlots(material).filter((other) => other !== slot);
  material.userData[cameraFacingKey] = (isFacing ? [...others, slot] : others).sort().join(' ');
}

export function readSway(material: Material, slot: string): Sway | null {
  const sway = readSlot(material, motionKey, slot);
  if (!isRecord(sway)) return null;
  const { amplitude, period } = sway;
  // One bad number discards the whole sway; a period of 0 would later be a divisor.
  return isPositive(amplitude) && isPositive(period) ? { amplitude, period } : null;
}

export function writeSways(material: Material, sways: Record<string, Sway | null>) {
  // Replaces the sways of all slots at once and leaves out the null ones.
  material.userData[motionKey] = Object.fromEntries(Object.entries(sways).filter(([, sway]) => sway));
}

/** The animation of a slot, not counting its sway. */
export function readTextureAnimation(material: Material, slot: string): TextureAnimationPreset | null {
  const preset = readSlot(material, animationsKey, slot);
  // An explicit "none" is returned as it is, so it switches off the older wave setting. Null means
  // that the extras say nothing about the slot.
  if (isPreset(preset)) return preset;
  return read(material, aquaWaveKey) === true && aquaWaveSlots.includes(slot) ? 'wave' : null;
}

export function getTextureAnimationPreset(material: Material, slot: string): TextureAnimationPreset {
  // A sway counts only while the slot faces the camera, and an explicit preset, even "none", takes
  // precedence over it.
  const sways = isCameraFacingSlot(material, slot) && readSway(material, slot) !== null;
  return readTextureAnimation(material, slot) ?? (sways ? 'pan-horizontal' : 'none');
}

export function writeTextureAnimation(material: Material, slot: string, preset: TextureAnimationPreset) {
  const presets = read(material, animationsKey);
  // The other slots keep their presets, and the old record is copied rather than changed in place.
  material.userData[animationsKey] = { ...(isRecord(presets) ? presets : {}), [slot]: preset };
}

/** The material's part in a galaxy skin; null for other materials. */
export function readGalaxyRole(material: Material): 'body' | 'bandage' | 'combined' | null {
  const galaxy = read(material, galaxyKey);
  if (galaxy === 'body' || galaxy === 'bandage') return galaxy;
  // The bare string "combined" is not enough: this role needs a record with a finite centre, a
  // positive height and a positive aspect.
  if (!isRecord(galaxy) || galaxy.role !== 'combined') return null;
  const { center, height, aspect } = galaxy;
  const hasCenter = Array.isArray(center) && center.length === 3 && center.every(Number.isFinite);
  return hasCenter && isPositive(height) && isPositive(aspect) ? 'combined' : null;
}

export function writeCombinedGalaxy(material: Material, galaxy: CombinedGalaxy) {
  material.userData[galaxyKey] = galaxy;
}

/** The requested shader patches that this material supports. */
export interface PatchPlan {
  /** Slots whose texture faces the camera. */
  projected: string[];
  animated: { slot: string; preset: TextureAnimation }[];
}

export function planPatch(material: Material): PatchPlan {
  const animated: PatchPlan['animated'] = [];
  // Walking the slots in their fixed order gives equal settings the same plan, and so the same
  // cache key.
  for (const slot of textureSlots.keys()) {
    const preset = readTextureAnimation(material, slot);
    if (preset && preset !== 'none' && canPatchTextureSlot(material, slot)) animated.push({ slot, preset });
  }
  const projected = listCameraFacingSlots(material).filter((slot) => canPatchTextureSlot(material, slot));
  return { projected, animated };
}
