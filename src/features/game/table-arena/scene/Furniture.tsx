export const surfaceHeight = 0.79;

export function Furniture({ shadows }: { shadows: boolean }) {
  return (
    <>
      <mesh position-y={surfaceHeight - 0.04} castShadow={shadows} receiveShadow={shadows}>
        <cylinderGeometry args={[0.9, 0.9, 0.08, 48]} />
        <meshStandardMaterial color="#7a4a32" roughness={0.85} />
      </mesh>
      <mesh rotation-x={-Math.PI / 2} receiveShadow={shadows}>
        <circleGeometry args={[6, 32]} />
        <meshStandardMaterial color="#5a3a2c" roughness={0.95} />
      </mesh>
    </>
  );
}
