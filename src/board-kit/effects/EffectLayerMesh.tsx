/*
 * Draws one layer of an effect as a textured plane or open cylinder, and moves it by writing to
 * the three.js objects in every frame, without a React render. Until the hook has delivered the
 * texture, the group stays empty and invisible and the frame callback returns early. After that,
 * each frame settles visibility first, then the picture's cell, then the pose. Clicks rely on the
 * visibility that the last frame left on the group.
 */
import { type ThreeEvent, useFrame } from '@react-three/fiber';
import { useEffect, useRef, useState } from 'react';
import {
  AdditiveBlending,
  DoubleSide,
  type Group,
  type Mesh,
  type MeshBasicMaterial,
  NormalBlending,
  type Texture,
  Vector3,
} from 'three';
import { pictureAspect } from '../materials/textureSlots.ts';
import type { EffectLayer, EffectPose } from './effectDocument.ts';
import { applyLayerRotation } from './facing.ts';
import { evaluateLayerPose, findLayerCell, isLayerVisible } from './layerPose.ts';
import { loadLayerTexture } from './pictures.ts';

export interface EffectLayerMeshProps {
  layer: EffectLayer;
  /** Data URL of the picture. */
  image: string;
  /** Milliseconds since the start of the effect. */
  time: () => number;
  /** Layers with higher numbers are drawn over the others. */
  order: number;
  /** Disables the depth test. */
  flat: boolean;
  selected: boolean;
  hidden: boolean;
  /** Replaces the layer's pose. */
  previewPose?: EffectPose | undefined;
  /** Called when the layer is clicked. */
  pick?: (() => void) | undefined;
  onTextureLoadError?: ((image: string) => void) | undefined;
}

/**
 * Corners of the unit plane. The outline is a child of the mesh, so it takes on the layer's size
 * and pivot.
 */
const corners = [
  new Vector3(-0.5, -0.5),
  new Vector3(0.5, -0.5),
  new Vector3(0.5, 0.5),
  new Vector3(-0.5, 0.5),
];

/** A pointer movement of more pixels is a drag instead of a click. */
const clickTolerance = 4;

function useLayerTexture(image: string, onError: EffectLayerMeshProps['onTextureLoadError']) {
  const [texture, setTexture] = useState<Texture | null>(null);
  useEffect(() => {
    // A new `onError` function runs this effect again and reloads the picture, so callers should
    // pass a stable one.
    const release = loadLayerTexture(image, setTexture, onError && (() => onError(image)));
    return () => {
      setTexture(null);
      release();
    };
  }, [image, onError]);
  return texture;
}

/** Renders one layer of an effect at the time that `time` returns. */
export function EffectLayerMesh(props: EffectLayerMeshProps) {
  const { layer, time, order, flat, selected, hidden, previewPose, pick } = props;
  const group = useRef<Group>(null);
  const mesh = useRef<Mesh>(null);
  const material = useRef<MeshBasicMaterial>(null);
  const texture = useLayerTexture(props.image, props.onTextureLoadError);
  const isCylinder = !flat && layer.geometry === 'cylinder';

  useFrame(({ camera }) => {
    if (!group.current || !mesh.current || !material.current || !texture) return;
    const now = time();
    group.current.visible = !hidden && isLayerVisible(layer, now);
    if (!group.current.visible) return;
    // A preview replaces only the pose; visibility and cell still follow the time.
    const pose = previewPose ?? evaluateLayerPose(layer, now);
    const { columns, rows } = layer;
    const { column, row } = findLayerCell(layer, now);
    texture.repeat.set(1 / columns, 1 / rows);
    // Rows count from the top, but texture coordinates from the bottom: with 2 rows, row 0 starts
    // at 1 - 1/2 = 0.5, the upper half.
    texture.offset.set(column / columns, 1 - (row + 1) / rows);
    group.current.position.set(pose.x, pose.y, flat ? 0 : pose.z);
    applyLayerRotation(group.current, pose, flat, layer.facingAxes, camera);
    const width = pose.size * pose.scaleX;
    // Keeps a cell's proportions: 4 columns, 1 row and a picture aspect of 2 give 4 / 1 / 2 = 2, a
    // cell twice as high as wide.
    const height = pose.size * pose.scaleY * (columns / rows / (pictureAspect(texture) ?? 1));
    mesh.current.scale.set(width, height, isCylinder ? width : 1);
    // Puts the pivot on the group's origin, about which the layer turns: with width 2 and `pivotX`
    // 0 the mesh moves right by 1, so its left edge lies there.
    mesh.current.position.x = width * (0.5 - (layer.pivotX ?? 0.5));
    material.current.opacity = pose.opacity;
  });

  const onClick = (event: ThreeEvent<MouseEvent>) => {
    // Raycasts also hit invisible objects. Returning before `stopPropagation` lets such a click
    // reach what lies behind.
    if (!group.current?.visible || event.delta > clickTolerance) return;
    event.stopPropagation();
    pick?.();
  };
  return (
    <group ref={group} visible={false}>
      {texture && (
        <mesh ref={mesh} renderOrder={order} {...(pick && { onClick })}>
          {isCylinder ? <cylinderGeometry args={[0.5, 0.5, 1, 48, 1, true]} /> : <planeGeometry />}
          <meshBasicMaterial
            ref={material}
            map={texture}
            color={layer.color}
            transparent
            depthWrite={false}
            depthTest={!flat}
            toneMapped={false}
            side={DoubleSide}
            blending={layer.blend === 'add' ? AdditiveBlending : NormalBlending}
          />
          {selected && (
            <lineLoop renderOrder={500} raycast={() => null}>
              <bufferGeometry ref={(outline) => void outline?.setFromPoints(corners)} />
              <lineBasicMaterial color="#ffa64d" transparent depthTest={false} />
            </lineLoop>
          )}
        </mesh>
      )}
    </group>
  );
}
