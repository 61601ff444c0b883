import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo } from 'react';
import { AnimationMixer, Box3, type Material, Mesh, type Object3D } from 'three';
import { useMediaGltf } from '#runtime/board/modelLoading.ts';
import {
  cloneMaterialWithPatch,
  setCameraFacingSlot,
  setTextureAnimationPreset,
} from '#runtime/materials/materialPatch.ts';
import { cloneCharacterWithSkin } from '#runtime/rig/characterSkin.ts';
import { findClip } from '#runtime/rig/clips.ts';
import { releaseCharacter } from '#runtime/rig/cloneModel.ts';
import { keepArmsOnly } from '#runtime/rig/keepArmsOnly.ts';
import { defaultSkinModelUrl, skinModelUrl } from '#runtime/rig/skinModels.ts';
import type { CharacterView } from './view.ts';

type Patch = CharacterView['patch'];

const height = 1.75;

function patchMaterial(material: Material, patch: Exclude<Patch, 'own'>): Material {
  const patched = cloneMaterialWithPatch(material);
  for (const slot of ['map', 'emissiveMap']) {
    setTextureAnimationPreset(patched, slot, patch === 'camera-facing' ? 'none' : patch);
    setCameraFacingSlot(patched, slot, patch === 'camera-facing');
  }
  return patched;
}

function prepare(character: Object3D, patch: Patch) {
  const box = new Box3().setFromObject(character);
  const scale = height / (box.max.y - box.min.y);
  character.scale.multiplyScalar(scale);
  character.position.y -= box.min.y * scale;
  character.traverse((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    mesh.castShadow = true;
    mesh.receiveShadow = true;
    if (patch !== 'own') mesh.material = patchMaterial(mesh.material, patch);
  });
}

/** One character with one clip, at a moment of it or playing. */
export function Person({ skin, clip, moment, patch, camera }: CharacterView) {
  const base = useMediaGltf(defaultSkinModelUrl);
  const skinUrl = skinModelUrl(skin);
  const { scene } = useMediaGltf(skinUrl);

  const character = useMemo(() => {
    const model = cloneCharacterWithSkin(base.scene, scene, scene !== base.scene, base.animations);
    prepare(model, patch);
    return model;
  }, [base, scene, patch]);
  useEffect(() => () => releaseCharacter(character), [character]);
  useEffect(() => (camera === 'own' ? keepArmsOnly(character) : undefined), [character, camera]);

  const mixer = useMemo(() => new AnimationMixer(character), [character]);
  useEffect(() => {
    const found = findClip(character.animations, clip);
    if (!found) return;
    const action = mixer.clipAction(found).play();
    if (moment !== null) {
      // A loop shows its beginning at the very end.
      action.time = Math.min(moment, 0.9999) * found.duration;
      action.paused = true;
    }
    return () => {
      mixer.stopAllAction();
      mixer.uncacheRoot(character);
    };
  }, [character, mixer, clip, moment]);
  useFrame((_, seconds) => {
    mixer.update(Math.min(seconds, 0.05));
  });
  return <primitive object={character} />;
}
