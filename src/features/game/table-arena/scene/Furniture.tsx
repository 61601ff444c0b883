/*
 * Places the room, the table, the chairs and the markers of empty seats. The room model contains a
 * chair, which is cut out of the room and copied to each seat that asks for one. Models are shared
 * through the loader, so every component changes and shows only its own copy.
 */
import { useMemo } from 'react';
import { Mesh, type Object3D } from 'three';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import type { TableArenaSeat } from '#rules/table-arena/state.ts';
import { roomModelUrl, tableModelUrl } from './models.ts';
import { seatFacingYaw, tableArenaSeatPositions, tableSeatPosition } from './seats.ts';

/** Height of the table. */
export const surfaceHeight = 0.79;
/** The table's feet stand on the carpet. */
const tableLift = 0.044;
/**
 * Both the room and the seats look the chair up by this name in the model.
 */
const chairName = 'Chair_ArenaRoom';

/**
 * Shadow flags belong to the copied meshes, so they don't reach the loaded model; geometry and
 * materials stay shared. Unless told otherwise, parts cast shadows exactly when they receive them.
 */
function copyWithShadows(model: Object3D, shadows: boolean, casts = shadows): Object3D {
  const copy = model.clone();
  copy.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    part.castShadow = casts;
    part.receiveShadow = shadows;
  });
  return copy;
}

/** The tea house. */
export function ArenaRoom({ shadows }: { shadows: boolean }) {
  const { scene } = useMediaGltf(roomModelUrl);
  const room = useMemo(() => {
    // The lamp is inside, so nothing lies in the shadow of walls.
    const copy = copyWithShadows(scene, shadows, false);
    // Removed from the copy only, because SeatChair still has to find it in the loaded scene.
    copy.getObjectByName(chairName)?.removeFromParent();
    return copy;
  }, [scene, shadows]);
  return <primitive object={room} />;
}

export function ArenaTable({ shadows }: { shadows: boolean }) {
  const { scene } = useMediaGltf(tableModelUrl);
  const table = useMemo(() => copyWithShadows(scene, shadows), [scene, shadows]);
  return <primitive object={table} position-y={tableLift} />;
}

export function SeatChair({ seat, shadows }: { seat: TableArenaSeat; shadows: boolean }) {
  const { scene } = useMediaGltf(roomModelUrl);
  const chair = useMemo(() => {
    const found = scene.getObjectByName(chairName);
    return found && copyWithShadows(found, shadows);
  }, [scene, shadows]);
  const { x, z } = tableSeatPosition(seat);
  // The seat's position and turn replace those the chair had in the room; a model without the
  // chair renders nothing.
  return chair && <primitive object={chair} position={[x, 0, z]} rotation-y={seatFacingYaw(seat)} />;
}

/** On the floor where nobody sits. */
export function EmptySeatMarker({ seat }: { seat: TableArenaSeat }) {
  // A ring is built upright, so it is turned flat, and it lies 0.004 above the floor to avoid
  // flickering against it.
  const { x, z } = tableArenaSeatPositions[seat];
  return (
    <mesh position={[x, 0.004, z]} rotation-x={-Math.PI / 2}>
      <ringGeometry args={[0.51, 0.782, 48]} />
      <meshBasicMaterial color="#475569" transparent opacity={0.45} />
    </mesh>
  );
}
