import { DoubleSide } from 'three';
import type { GraphicsProfile } from '#core/settings/graphics.ts';

const height = 2.85;

/** The lamp over the table, which lights the room. */
export function TableLamp({ boostFillLight, shadows, shadowMapSize }: GraphicsProfile) {
  return (
    <group position-y={height}>
      <mesh position-y={0.55}>
        <cylinderGeometry args={[0.012, 0.012, 1.1, 8]} />
        <meshStandardMaterial color="#1c1512" roughness={0.9} />
      </mesh>
      <mesh position-y={0.12}>
        <coneGeometry args={[0.28, 0.22, 32, 1, true]} />
        <meshStandardMaterial color="#12605f" roughness={0.5} side={DoubleSide} />
      </mesh>
      <mesh position-y={0.02}>
        <sphereGeometry args={[0.09, 20, 14]} />
        <meshStandardMaterial
          color="#ffca7a"
          emissive="#ffca7a"
          emissiveIntensity={boostFillLight ? 3.1 : 2.4}
        />
      </mesh>
      <spotLight
        position-y={-0.08}
        args={['#ffca7a', boostFillLight ? 4.2 : 3.4, 12, 1.05, 0.5, 2]}
        castShadow={shadows}
        shadow-mapSize={shadowMapSize}
        shadow-bias={-0.00025}
        shadow-normalBias={0.03}
        shadow-camera-near={0.4}
        shadow-camera-far={9}
      />
      <pointLight position-y={-0.2} args={['#fff4e6', boostFillLight ? 2.8 : 2, 6, 1]} />
    </group>
  );
}
