/*
 * Hangs a rod, a shade and a glowing bulb in one group, together with a spotlight, a weaker point
 * light and a see-through cone of light. The graphics profile decides how bright the bulb and both
 * lights are, and whether and how finely the spotlight casts shadows. The cone's geometry is built
 * by hand, because its fade sits in the vertex colours.
 */
import { useEffect, useMemo } from 'react';
import { AdditiveBlending, CylinderGeometry, DoubleSide, Float32BufferAttribute } from 'three';
import type { GraphicsProfile } from '#core/settings/graphics.ts';

const height = 2.85;
const beamLength = 1.3;

/** Light in the dusty air, which ends above the players' heads. */
function createBeam() {
  const geometry = new CylinderGeometry(0.2, 0.95, beamLength, 32, 1, true);
  const places = geometry.getAttribute('position');
  const colors: number[] = [];
  // With one height segment there are only two rings, at y 0.65 and -0.65. The upper gets alpha
  // 0.2 and the lower 0, so the cone fades evenly and halfway down has about 0.1. The fourth
  // component is what carries the alpha.
  for (let i = 0; i < places.count; i += 1) colors.push(1, 1, 1, places.getY(i) > 0 ? 0.2 : 0);
  return geometry.setAttribute('color', new Float32BufferAttribute(colors, 4));
}

/** The lamp over the table, which lights the room. */
export function TableLamp({ boostFillLight, shadows, shadowMapSize }: GraphicsProfile) {
  const beam = useMemo(createBeam, []);
  // Frees the geometry's GPU buffers when the lamp leaves the scene.
  useEffect(() => () => beam.dispose(), [beam]);
  return (
    <group position-y={height}>
      <mesh position-y={0.55}>
        <cylinderGeometry args={[0.012, 0.012, 1.1, 8]} />
        <meshStandardMaterial color="#1c1512" roughness={0.9} />
      </mesh>
      <mesh position-y={0.12}>
        <coneGeometry args={[0.28, 0.22, 32, 1, true]} />
        <meshStandardMaterial color="#1d8f8c" emissive="#0d4a48" roughness={0.5} side={DoubleSide} />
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
      {/* Far below the lamp, so that it lights faces under wide hats. */}
      <pointLight position-y={-1.2} args={['#fff4e6', boostFillLight ? 2.8 : 2, 6, 1]} />
      <mesh position-y={-beamLength / 2} geometry={beam} renderOrder={20}>
        <meshBasicMaterial
          color="#ffca7a"
          vertexColors
          transparent
          blending={AdditiveBlending}
          depthWrite={false}
        />
      </mesh>
    </group>
  );
}
