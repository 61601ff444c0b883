const wood = '#7a4a32';

/**
 * Placeholder for the table of the seated games, in its real size, with a cushion under the gun; the table's centre is
 * the origin.
 */
export function Furniture({ surfaceHeight }: { surfaceHeight: number }) {
  return (
    <>
      <mesh position-y={surfaceHeight - 0.04} castShadow receiveShadow>
        <cylinderGeometry args={[0.9, 0.9, 0.08, 48]} />
        <meshStandardMaterial color={wood} roughness={0.7} />
      </mesh>
      <mesh position-y={surfaceHeight / 2 - 0.04} castShadow>
        <cylinderGeometry args={[0.12, 0.3, surfaceHeight - 0.08, 24]} />
        <meshStandardMaterial color={wood} roughness={0.7} />
      </mesh>
      <mesh position-y={surfaceHeight + 0.02} castShadow receiveShadow>
        <cylinderGeometry args={[0.19, 0.21, 0.04, 48]} />
        <meshStandardMaterial color="#a8324a" roughness={0.9} />
      </mesh>
    </>
  );
}
