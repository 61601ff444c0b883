/*
 * Draws one dancing figure and its name label from a model that is cloned and tinted for each
 * dancer. A memo builds the figure, its materials and its animation mixer as one set, and an
 * effect frees that set when it is replaced or the dancer leaves. The pose comes from the dance
 * clock passed in, not from the frame's own length, so dancers who share a clock and a clip stay
 * in step.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import { AnimationMixer, Color, type Group, type Material, Mesh, MeshStandardMaterial } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { NameLabel } from '#board-kit/realtime/arena/NameLabel.tsx';
import { cloneModel, releaseCharacter } from '#board-kit/rig/cloneModel.ts';
import { standUpright } from '#board-kit/rig/figure.ts';
import { OwnMark } from '#board-kit/rig/OwnMark.tsx';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import type { DanceClock } from './danceClock.ts';

export const dancerModelUrl = gameMediaUrl(
  'src/features/game/disco-party/download/3d-models/hip-hop-dancing.glb',
);

const height = 1.75;
/** Of the standing figure; while he dances he is as much higher. */
const lowestPoint = -0.12;
/** Neighbours stand closer than the mark is wide. */
const ownMarkSize = 0.7;
const tintPart = 0.28;
const danceName = /mixamo|dance|hip|hop|layer/i;

export const discoDancerColors = [
  '#ef4444',
  '#3b82f6',
  '#22c55e',
  '#eab308',
  '#a855f7',
  '#f97316',
  '#06b6d4',
  '#ec4899',
];

/**
 * Clamps the index to the list: -1 gives the first colour, 2.7 the third and 12 the last. NaN
 * passes through the clamping and ends as white.
 */
const dancerTint = (colorIndex: number) =>
  discoDancerColors[Math.min(discoDancerColors.length - 1, Math.max(0, Math.floor(colorIndex)))] ?? '#ffffff';

/**
 * Tints a clone, so that the material passed in keeps its colour. At 0.28 a channel of 1 falls to
 * 0.72 where the tint has 0. Other kinds of material are cloned too, so the caller owns whatever
 * it gets back and may dispose it.
 */
function tinted(material: Material, tint: Color): Material {
  const copy = material.clone();
  if (!(copy instanceof MeshStandardMaterial)) return copy;
  copy.color.lerp(tint, tintPart);
  // The clothes shine, so that their colour is seen in every light.
  if (copy.emissiveMap) copy.emissive.lerp(tint, tintPart);
  return copy;
}

interface DiscoDancerProps {
  colorIndex: number;
  position: [x: number, y: number, z: number];
  clock: DanceClock;
  shadows: boolean;
  name: string;
  /** Above the ground on which he dances. */
  labelHeight: number;
  labelClass: string;
  labelHost: HTMLElement;
  isOwn: boolean;
}

export function DiscoDancer(props: DiscoDancerProps) {
  const { clock, colorIndex, position, shadows } = props;
  const model = useMediaGltf(dancerModelUrl);
  const group = useRef<Group>(null);

  const dancer = useMemo(() => {
    const figure = cloneModel(model.scene);
    standUpright(figure, height);
    figure.position.y += lowestPoint;
    const tint = new Color(dancerTint(colorIndex));
    const materials: Material[] = [];
    figure.traverse((mesh) => {
      if (!(mesh instanceof Mesh)) return;
      const copies = [mesh.material].flat().map((material: Material) => tinted(material, tint));
      materials.push(...copies);
      mesh.material = Array.isArray(mesh.material) ? copies : copies[0];
      mesh.castShadow = shadows;
      mesh.receiveShadow = shadows;
      // The dance may carry the figure out of the bounds used for culling, and it would then
      // vanish at the screen's edge.
      mesh.frustumCulled = false;
    });
    const mixer = new AnimationMixer(figure);
    // A model without clips leaves this undefined; the figure then keeps its pose.
    const clip = model.animations.find(({ name }) => danceName.test(name)) ?? model.animations[0];
    return { figure, materials, mixer, clip };
  }, [model, colorIndex, shadows]);

  useEffect(() => {
    const { figure, materials, mixer } = dancer;
    return () => {
      // The actions stop before the mixer forgets the figure they move. Disposing a material
      // leaves its textures alone, which the clones share with their originals.
      mixer.stopAllAction();
      mixer.uncacheRoot(figure);
      releaseCharacter(figure);
      for (const material of materials) material.dispose();
    };
  }, [dancer]);

  useFrame(() => {
    const { clip, mixer } = dancer;
    if (!clip) return;
    // The mixer hands back the same action for the same clip, so asking in each frame adds none.
    // The time is set directly, 10 seconds into a clip of 4 giving 2, and the update by 0 applies
    // that pose without moving on.
    mixer.clipAction(clip).play().time = clock.time % clip.duration;
    mixer.update(0);
  }, frameOrder.characters);

  return (
    <>
      <group ref={group} position={position}>
        <primitive object={dancer.figure} />
        {props.isOwn && (
          <group scale={ownMarkSize}>
            <OwnMark />
          </group>
        )}
      </group>
      <NameLabel
        host={props.labelHost}
        name={props.name}
        color={dancerTint(colorIndex)}
        height={props.labelHeight}
        subject={group}
        lowest={0}
        className={props.labelClass}
      />
    </>
  );
}
