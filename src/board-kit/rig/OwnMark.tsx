/** A bright ring on the ground that shows the user which figure is his own. */
export const OwnMark = ({ color = '#ffffff' }) => (
  <mesh position-y={0.03} rotation-x={-Math.PI / 2}>
    <ringGeometry args={[0.43, 0.6, 48]} />
    <meshBasicMaterial color={color} transparent opacity={0.95} depthWrite={false} toneMapped={false} />
  </mesh>
);
