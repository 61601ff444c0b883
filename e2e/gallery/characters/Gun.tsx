import type { Ref } from 'react';
import type { Group } from 'three';

/** Direction of the barrel in the gun's model, in radians around the vertical axis. */
export const barrelTurn = Math.atan2(0.516, 0.857);
const steel = <meshStandardMaterial color="#8d93a6" roughness={0.35} metalness={0.5} />;

/** Placeholder for the revolver of the table arena, in its real size. */
export function Gun({ ref }: { ref: Ref<Group> }) {
  return (
    <group ref={ref}>
      <group position={[0.1288, 0.0198, 0.136]} rotation-y={barrelTurn}>
        <mesh position-z={-0.14} rotation-x={Math.PI / 2} castShadow>
          <cylinderGeometry args={[0.014, 0.014, 0.28, 16]} />
          {steel}
        </mesh>
        <mesh position={[-0.012, 0, -0.19]} rotation-x={Math.PI / 2} castShadow>
          <cylinderGeometry args={[0.027, 0.027, 0.07, 16]} />
          {steel}
        </mesh>
        <mesh position={[-0.061, 0, -0.285]} rotation-z={Math.PI / 2} castShadow>
          <capsuleGeometry args={[0.017, 0.08, 6, 12]} />
          <meshStandardMaterial color="#9c5a33" roughness={0.5} />
        </mesh>
      </group>
    </group>
  );
}
