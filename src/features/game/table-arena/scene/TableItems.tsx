/*
 * Lays each player's items on the table before his seat and shows a turning marker above players
 * who are skipped. Both use TableItemModel, which takes a model by its kind from one shared file
 * and gives it a material of its own. Items of the player in `userId` glow, sway and get a ring;
 * with null none do. The whole set hangs in `parts.items`, where the camera rig looks for the item
 * under the pointer.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import { type Group, Mesh, MeshStandardMaterial } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { TableArenaItemKind, TableArenaPlayer, TableArenaSeat } from '#rules/table-arena/state.ts';
import { surfaceHeight } from './Furniture.tsx';
import { itemsModelUrl } from './models.ts';
import { type SceneParts, worldPositionOf } from './sceneParts.ts';
import { tableArenaSeatPositions } from './seats.ts';
import type { ItemTag } from './touch.ts';

const itemScale = 1.18;
const itemSpacing = 0.17;
const itemDistance = 0.6;

/** Items lie side by side before their owner. */
export function tableItemPosition(
  seat: TableArenaSeat,
  place: number,
  count: number,
): [x: number, y: number, z: number] {
  const { x, z } = tableArenaSeatPositions[seat];
  // Centres the row on the seat's axis: three items lie at -0.17, 0 and 0.17, two at -0.085 and
  // 0.085.
  const aside = (place - (count - 1) / 2) * itemSpacing;
  // The direction (-z, x) is at right angles to the seat's (x, z), so the row runs across the
  // owner's view from any seat. For a seat at x 0, z 1 the first of two items lies at x 0.085, z
  // 0.6.
  return [x * itemDistance - z * aside, surfaceHeight + 0.001, z * itemDistance + x * aside];
}

interface TableItemModelProps {
  kind: TableArenaItemKind;
  isBright: boolean;
  shadows: boolean;
}

function TableItemModel({ kind, isBright, shadows }: TableItemModelProps) {
  const { scene } = useMediaGltf(itemsModelUrl);
  const { model, material } = useMemo(() => {
    const model = scene.getObjectByName(kind)?.clone();
    if (!(model instanceof Mesh)) throw new Error(`The items have no model "${kind}"`);
    const material: unknown = model.material;
    if (!(material instanceof MeshStandardMaterial)) throw new Error(`"${kind}" cannot glow`);
    // Cloning an object shares its material; without this copy, brightening one item would
    // brighten all that use the same one.
    const own = material.clone();
    model.material = own;
    model.castShadow = shadows;
    return { model, material: own };
  }, [scene, kind, shadows]);
  // Frees the copied material when it is replaced or the item disappears. The geometry is still
  // shared with the loaded model and must not be disposed here.
  useEffect(() => () => material.dispose(), [material]);
  // Set in every render, so a material newly made by the memo gets the right glow too.
  material.emissiveIntensity = isBright ? 1.2 : 0.55;
  return <primitive object={model} scale={itemScale} />;
}

interface TableItemSlotProps {
  owner: TableArenaPlayer;
  place: number;
  isUsable: boolean;
  shadows: boolean;
}

function TableItemSlot({ owner, place, isUsable, shadows }: TableItemSlotProps) {
  const swaying = useRef<Group>(null);
  const item = owner.items[place];
  useFrame(({ clock }) => {
    if (!swaying.current) return;
    const time = clock.elapsedTime;
    // The added 1 keeps the height between 0 and 0.014, so an item never sinks into the table. The
    // shift by `place` keeps neighbours from moving in step.
    swaying.current.position.y = isUsable ? 0.007 * (1 + Math.sin(2.4 * time + 1.7 * place)) : 0;
    swaying.current.rotation.y = isUsable ? 0.14 * Math.sin(1.05 * time + 1.7 * place) : 0;
  });
  // Must stay below the hooks, which React needs in the same order in every render.
  if (!item) return null;
  const { x, z } = tableArenaSeatPositions[owner.seat];
  const tag: ItemTag = { itemId: item.id, ownerId: owner.id };
  // Turns the model's z axis outwards to the owner. The invisible cylinder carries the tag and
  // lies outside the swaying group, so the touch target stands still while the item moves.
  return (
    <group position={tableItemPosition(owner.seat, place, owner.items.length)} rotation-y={Math.atan2(x, z)}>
      <group ref={swaying}>
        <TableItemModel kind={item.kind} isBright={isUsable} shadows={shadows} />
      </group>
      <mesh userData={tag} position-y={0.055} visible={false}>
        <cylinderGeometry args={[0.075, 0.075, 0.11, 12]} />
      </mesh>
      {isUsable && (
        <mesh position-y={0.002} rotation-x={-Math.PI / 2}>
          <ringGeometry args={[0.06, 0.074, 20]} />
          <meshBasicMaterial color="#fff7ed" transparent opacity={0.9} />
        </mesh>
      )}
    </group>
  );
}

interface TableItemsProps {
  players: readonly TableArenaPlayer[];
  /** Player who may use his items now. */
  userId: UserId | null;
  shadows: boolean;
  parts: SceneParts;
}

/**
 * Keyed by item id, so when an item is used up the others keep their components and only move to
 * their new places.
 */
export function TableItems({ players, userId, shadows, parts }: TableItemsProps) {
  return (
    <group ref={parts.items}>
      {players.flatMap((owner) =>
        owner.items.map(({ id }, place) => (
          <TableItemSlot
            key={id}
            owner={owner}
            place={place}
            isUsable={owner.id === userId}
            shadows={shadows}
          />
        )),
      )}
    </group>
  );
}

/** Turns above a player whose next turn is skipped. */
export function SkipMarker({ playerId, parts }: { playerId: UserId; parts: SceneParts }) {
  const marker = useRef<Group>(null);
  useFrame(({ clock }) => {
    const place = marker.current;
    if (!place) return;
    const bones = parts.bones.get(playerId);
    // Hidden until the player's head is known, as there is no place to put the marker before.
    place.visible = bones?.head !== undefined;
    const rise = (bones?.headHeight ?? 0) + 0.04 + 0.012 * Math.sin(2.4 * clock.elapsedTime);
    // The world position can serve as the local one because no parent of the marker in the scene
    // is moved or turned.
    worldPositionOf(bones?.head, place.position).y += rise;
    place.rotation.y = 1.2 * clock.elapsedTime;
  }, frameOrder.environment);
  return (
    <group ref={marker} scale={1.35}>
      <TableItemModel kind="skip" isBright shadows={false} />
    </group>
  );
}
