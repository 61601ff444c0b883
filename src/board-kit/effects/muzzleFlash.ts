/*
 * Describes the flash at a gun's muzzle as two short-lived layers and passes it through the same
 * parser as effect files. This happens on import, so an invalid value here throws as soon as the
 * module is loaded.
 */
import { effectPoseDefaults } from './effectDocument.ts';
import { muzzlePictures } from './effectPictures.generated.ts';
import { parseEffectDocument } from './readEffect.ts';

const shared = {
  columns: 1,
  rows: 1,
  color: '#ffe7a0',
  blend: 'add',
  base: effectPoseDefaults,
  autoKey: [],
};

/**
 * The parser adds `playback`. In the second layer, -90 degrees around Y points the picture's +x
 * along +z; with its origin at the left edge it grows forwards from the tip, from 0.14 * 0.72 =
 * 0.1 to 0.14 * 2.08 = 0.29.
 */
const muzzleFlashEffectJson = JSON.stringify({
  format: 'nuvaro.effect.v3',
  space: '3d',
  id: 'muzzle-flash',
  name: 'جرقهٔ شلیک',
  game: 'table_arena',
  trigger: 'Follow the barrel tip on shot.',
  durationMs: 60,
  images: muzzlePictures,
  layers: [
    {
      ...shared,
      name: 'EXPORT_MUZZLE_MuzzleFX_Center',
      image: 'texture-0',
      facingAxes: [],
      pivotX: 0.5,
      frames: [
        { ms: 0, x: 0, y: 0, z: 0, size: 0.1344, opacity: 1, rotationX: 0, rotationY: 0, rotation: 0 },
        { ms: 15, size: 0.22 },
        { ms: 48, size: 0.12, opacity: 0, rotation: 33 },
        { ms: 60, opacity: 0 },
      ],
    },
    {
      ...shared,
      name: 'EXPORT_MUZZLE_MuzzleFX_Left',
      image: 'texture-1',
      facingAxes: ['z'],
      pivotX: 0,
      frames: [
        { ms: 0, opacity: 1, rotationY: -90, size: 0.14, scaleX: 0.72 },
        { ms: 27, opacity: 1 },
        { ms: 48, scaleX: 2.08 },
        { ms: 51, opacity: 0 },
        { ms: 60, opacity: 0 },
      ],
    },
  ],
});

/** Shown at the tip of the barrel, which points along +z. Must not be changed. */
export const muzzleFlashEffect = parseEffectDocument(muzzleFlashEffectJson);
