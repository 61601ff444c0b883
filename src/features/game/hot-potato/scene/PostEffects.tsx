/*
 * Chooses the post-processing of the hot-potato scene from the graphics profile. With 'off' the
 * component renders nothing, 'full' adds occlusion, ring blur and contrast to bloom, vignette and
 * tone mapping, and other values get just the last three. The factories live at module level, so
 * PostChain receives the same function on every render.
 */
import { N8AOPostPass } from 'n8ao';
import {
  BloomEffect,
  BrightnessContrastEffect,
  ToneMappingEffect,
  ToneMappingMode,
  VignetteEffect,
} from 'postprocessing';
import type { Camera, Scene } from 'three';
import { PostChain } from '#board-kit/effects/PostChain.tsx';
import type { GraphicsProfile } from '#core/settings/graphics.ts';
import { RadialRingBlurEffect } from './ringBlur.ts';

/**
 * Luminance below 0.82 adds no bloom, so mid-tones keep their edges.
 */
const createBloom = (intensity: number) =>
  new BloomEffect({ luminanceThreshold: 0.82, luminanceSmoothing: 0.28, intensity, mipmapBlur: true });
const createFilmicTones = () => new ToneMappingEffect({ mode: ToneMappingMode.ACES_FILMIC });

const createFewEffects = () => [
  createBloom(0.35),
  new VignetteEffect({ offset: 0.26, darkness: 0.32 }),
  createFilmicTones(),
];

const createAllEffects = () => [
  new RadialRingBlurEffect(),
  createBloom(0.45),
  new BrightnessContrastEffect({ brightness: 0.015, contrast: 0.12 }),
  new VignetteEffect({ offset: 0.26, darkness: 0.4 }),
  createFilmicTones(),
];

function createOcclusion(scene: Scene, camera: Camera) {
  const pass = new N8AOPostPass(scene, camera);
  pass.setQualityMode('Low');
  // Assigned after the quality mode, so these values win where both set the same field.
  Object.assign(pass.configuration, {
    aoRadius: 1.05,
    distanceFalloff: 0.9,
    intensity: 1.35,
    halfRes: true,
    transparencyAware: false,
    gammaCorrection: false,
  });
  return pass;
}

export function HotPotatoPostEffects({ postFx }: Pick<GraphicsProfile, 'postFx'>) {
  if (postFx === 'off') return null;
  return postFx === 'full' ? (
    <PostChain createEffects={createAllEffects} createOcclusion={createOcclusion} />
  ) : (
    <PostChain createEffects={createFewEffects} />
  );
}
