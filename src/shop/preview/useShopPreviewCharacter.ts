import { useFrame } from '@react-three/fiber';
import { useEffect, useLayoutEffect, useMemo } from 'react';
import { type AnimationClip, AnimationMixer, LoopRepeat, Mesh, type Object3D } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { cloneCharacterWithSkin } from '#board-kit/rig/characterSkin.ts';
import { releaseCharacter } from '#board-kit/rig/cloneModel.ts';
import { defaultSkinModelUrl } from '#board-kit/rig/skinModels.ts';

/** Exporters put the name of the armature before the clip's, in one of two ways. */
function findPreviewClip(clips: readonly AnimationClip[]): AnimationClip | undefined {
  const find = (name: string) =>
    clips.find((clip) => {
      const own = clip.name.toLowerCase();
      return own === name || own.endsWith(`/${name}`) || own.startsWith(`${name}|`);
    });
  return find('shoppreview') ?? find('reset');
}

/**
 * A character in the pose of its shop preview; animated while `playing`, else at the first frame. Suspends until the
 * models are loaded.
 */
export function useShopPreviewCharacter(bodyUrl: string, playing: boolean): Object3D {
  const base = useMediaGltf(defaultSkinModelUrl);
  const skin = useMediaGltf(bodyUrl);

  const { character, mixer, action } = useMemo(() => {
    const isOtherSkin = bodyUrl !== defaultSkinModelUrl;
    const character = cloneCharacterWithSkin(base.scene, skin.scene, isOtherSkin, base.animations);
    character.traverse((node) => {
      if (node.name.toLowerCase().includes('chair')) node.visible = false;
      // Its bounds are those of the rest pose.
      if (node instanceof Mesh) node.frustumCulled = false;
    });
    const mixer = new AnimationMixer(character);
    const clip = findPreviewClip(character.animations);
    return { character, mixer, action: clip && mixer.clipAction(clip) };
  }, [base, skin, bodyUrl]);

  useLayoutEffect(() => {
    if (!action) return;
    action.reset().setLoop(LoopRepeat, Number.POSITIVE_INFINITY).play();
    action.paused = !playing;
    mixer.update(0);
    return () => {
      action.stop();
    };
  }, [action, mixer, playing]);
  useEffect(
    () => () => {
      mixer.uncacheRoot(character);
      releaseCharacter(character);
    },
    [character, mixer],
  );
  useFrame((_, seconds) => {
    mixer.update(seconds);
  }, frameOrder.characters);

  return character;
}
