import { BufferGeometry, Vector3 } from 'three';

const halfSize = 10;
const cellSize = 0.25;

/**
 * Lines of a grid in the XY plane: the two through the center, or all others. They consist of short pieces, because
 * software renderers leave out lines that begin behind the camera.
 */
function drawLines(isCenter: boolean): BufferGeometry {
  const points: Vector3[] = [];
  for (let across = -halfSize; across <= halfSize; across += cellSize) {
    if ((across === 0) !== isCenter) continue;
    for (let along = -halfSize; along < halfSize; along += cellSize) {
      const end = along + cellSize;
      points.push(new Vector3(along, across), new Vector3(end, across));
      points.push(new Vector3(across, along), new Vector3(across, end));
    }
  }
  return new BufferGeometry().setFromPoints(points);
}

const lines = drawLines(false);
const centerLines = drawLines(true);

interface StageGridProps {
  isFlat: boolean;
  /** Height of the floor under a spatial effect. */
  floor: number;
}

export function StageGrid({ isFlat, floor }: StageGridProps) {
  return (
    <group position={isFlat ? [0, 0, -0.05] : [0, floor, 0]} rotation-x={isFlat ? 0 : -Math.PI / 2}>
      <lineSegments geometry={lines}>
        <lineBasicMaterial color="#343434" toneMapped={false} />
      </lineSegments>
      <lineSegments geometry={centerLines}>
        <lineBasicMaterial color="#515151" toneMapped={false} />
      </lineSegments>
    </group>
  );
}
