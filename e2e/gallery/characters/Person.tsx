/*
 * Clones a character with the chosen skin, fits it to a common height and plays one clip on it.
 * The clone is the centre: the mixer, the arms-only view and the cleanup depend on it and follow
 * when it is replaced. `animate` advances the mixer; a standing character calls it from
 * `EveryFrame`, while a seated one hands it to `SeatedPose`.
 */
import { useFrame } from '@react-three/fiber';
import { type RefObject, useEffect, useMemo } from 'react';
import { AnimationMixer, Box3, type Material, Mesh, type Object3D } from 'three';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import {
  cloneMaterialWithPatch,
  setCameraFacingSlot,
  setTextureAnimationPreset,
} from '#board-kit/materials/materialPatch.ts';
import { cloneCharacterWithSkin } from '#board-kit/rig/characterSkin.ts';
import { findClip } from '#board-kit/rig/clips.ts';
import { releaseCharacter } from '#board-kit/rig/cloneModel.ts';
import { keepArmsOnly } from '#board-kit/rig/keepArmsOnly.ts';
import { defaultSkinModelUrl, skinModelUrl } from '#board-kit/rig/skinModels.ts';
import { SeatedPose } from './SeatedPose.tsx';
import { type CharacterView, clipTime, isSeated, ownCameras } from './view.ts';

type Patch = CharacterView['patch'];

const height = 1.75;
/** Distance from the table's centre, which is the origin. */
const seatDistance = 0.6;

/**
 * Works on a clone of the material and treats both texture slots alike. 'camera-facing' isn't an
 * animation preset, so it turns facing on and animation to 'none'; any other patch is itself the
 * preset, with facing off.
 */
function patchMaterial(material: Material, patch: Exclude<Patch, 'own'>): Material {
  const patched = cloneMaterialWithPatch(material);
  for (const slot of ['map', 'emissiveMap']) {
    setTextureAnimationPreset(patched, slot, patch === 'camera-facing' ? 'none' : patch);
    setCameraFacingSlot(patched, slot, patch === 'camera-facing');
  }
  return patched;
}

/**
 * Changes the character in place. The box is measured before scaling, so its lowest point must be
 * scaled too: a model 3.5 high that starts at -0.5 gets scale 0.5 and is raised by 0.25, which
 * puts its lowest point at zero.
 */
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

interface PersonProps {
  view: CharacterView;
  /** Kept at the tip of the gun of a seated character. */
  muzzle: RefObject<Object3D | null>;
}

/** One character with one clip, playing or at a fixed moment. */
export function Person({ view, muzzle }: PersonProps) {
  const { skin, clip, moment, patch, camera, pose } = view;
  const base = useMediaGltf(defaultSkinModelUrl);
  const { scene } = useMediaGltf(skinModelUrl(skin));

  // A new patch needs a new clone, since `prepare` has already scaled this one and replaced its
  // materials. The comparison of scenes tells whether the skin is another model than the default.
  const character = useMemo(() => {
    const model = cloneCharacterWithSkin(base.scene, scene, scene !== base.scene, base.animations);
    prepare(model, patch);
    return model;
  }, [base, scene, patch]);
  // Releases the clone when another replaces it or the scene unmounts.
  useEffect(() => () => releaseCharacter(character), [character]);
  const isOwnView = ownCameras.includes(camera);
  // What `keepArmsOnly` returns becomes the cleanup, run when the camera is no longer one of the
  // character's own.
  useEffect(() => (isOwnView ? keepArmsOnly(character) : undefined), [character, isOwnView]);

  const mixer = useMemo(() => new AnimationMixer(character), [character]);
  // Without a clip of that name nothing is played.
  useEffect(() => {
    const found = findClip(character.animations, clip);
    if (!found) return;
    const action = mixer.clipAction(found).play();
    // A paused action keeps its time but still poses the character on each mixer update.
    if (moment !== null) {
      action.time = clipTime(pose, moment, found.duration);
      action.paused = true;
    }
    // The mixer outlives a change of clip, so without this the former action would go on and blend
    // with the new one.
    return () => {
      mixer.stopAllAction();
      mixer.uncacheRoot(character);
    };
  }, [character, mixer, clip, moment, pose]);
  // Caps a step at 0.05 seconds: after a frame of 0.4 seconds the clip moves on by 0.05 instead of
  // jumping.
  const animate = (seconds: number) => mixer.update(Math.min(seconds, 0.05));

  return (
    <>
      <group position-z={isSeated(view) ? -seatDistance : 0}>
        <group>
          <primitive object={character} />
        </group>
      </group>
      {isSeated(view) ? (
        <SeatedPose character={character} animate={animate} view={view} muzzle={muzzle} />
      ) : (
        <EveryFrame run={animate} />
      )}
    </>
  );
}

/**
 * A component of its own because hooks can't be called conditionally; mounting it only for
 * standing characters keeps a seated one from being advanced here as well.
 */
function EveryFrame({ run }: { run: (seconds: number) => void }) {
  useFrame((_, seconds) => run(seconds));
  return null;
}
