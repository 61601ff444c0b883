import { useFrame } from '@react-three/fiber';
import { useMemo, useRef } from 'react';
import { Color, type MeshStandardMaterial, type PointLight } from 'three';
import type { GraphicsProfile } from '#core/settings/graphics.ts';
import { frameOrder } from '#runtime/realtime/arena/frameOrder.ts';
import { readDiscoMusicLevels } from './music.ts';

export const discoLightColors = ['#ff2bd6', '#2bfff2', '#ffe600', '#ff4d1a', '#7a3cff', '#39ff14'];

const darkFloor = new Color('#12081c');
const firstHue = new Color();
const secondHue = new Color();

/** Lights and floor of the disco, which follow the music. */
export function DiscoLights({ profile }: { profile: GraphicsProfile }) {
  const { boostFillLight, discoLightCount, groundSegments, shadowMapSize, shadows } = profile;
  const lights = useRef<(PointLight | null)[]>([]);
  const center = useRef<PointLight>(null);
  const floor = useRef<MeshStandardMaterial>(null);
  const smoothEnergy = useRef(0);
  const colors = useMemo(() => discoLightColors.slice(0, discoLightCount), [discoLightCount]);

  useFrame(({ clock }) => {
    const time = clock.elapsedTime;
    const { energy: latest, hit } = readDiscoMusicLevels();
    smoothEnergy.current += (latest - smoothEnergy.current) * 0.55;
    const energy = smoothEnergy.current;
    const flash = 10 * hit ** 2;

    for (const [index, light] of lights.current.entries()) {
      if (!light) continue;
      const turn = time * (2.4 + 0.35 * index) + 1.1 * index;
      const radius = 2 + 0.55 * Math.sin(0.9 * turn);
      light.position.set(
        radius * Math.cos(turn),
        1.5 + 0.4 * Math.sin(2.2 * turn) + 0.55 * hit,
        0.75 * radius * Math.sin(1.1 * turn) - 0.2,
      );
      light.intensity =
        (0.35 + 2.2 * energy) * (0.7 + 0.5 * Math.sin(3.2 * turn)) + flash * (1.1 + 0.35 * (index % 3));
      light.distance = 9 + 8 * energy + 10 * hit;
    }
    if (center.current) {
      center.current.intensity = 0.8 + 4 * energy + 1.6 * flash;
      center.current.color.setHSL((0.22 * time + 0.15 * hit) % 1, 1, 0.55 + 0.2 * hit);
    }
    if (floor.current) {
      const hue = (0.28 * time + 0.2 * energy + 0.1 * hit) % 1;
      firstHue.setHSL(hue, 1, 0.5).lerp(secondHue.setHSL((hue + 0.28) % 1, 1, 0.55), 0.3 + 0.5 * hit);
      floor.current.emissive.copy(firstHue);
      floor.current.emissiveIntensity = 0.2 + 2.4 * energy + 0.85 * flash;
      floor.current.color.copy(darkFloor).lerp(firstHue, Math.min(1, 0.15 + 0.35 * energy + 0.35 * hit));
    }
  }, frameOrder.scene);

  return (
    <>
      <ambientLight color="#2a1040" intensity={boostFillLight ? 0.28 : 0.12} />
      <hemisphereLight args={['#ff9de2', '#12081f', boostFillLight ? 0.35 : 0.2]} />
      <directionalLight
        position={[2, 7, 5]}
        intensity={boostFillLight ? 0.45 : 0.28}
        castShadow={shadows}
        shadow-bias={-0.00025}
        shadow-mapSize={[shadowMapSize, shadowMapSize]}
      />
      <pointLight ref={center} position={[0, 3.2, 1.5]} args={['#ff2bd6', 1.5, 16, 2]} />
      {colors.map((color, index) => (
        <pointLight
          key={color}
          ref={(light) => {
            lights.current[index] = light;
          }}
          position={[2 * Math.cos(index), 2, 2 * Math.sin(index)]}
          args={[color, 1.2, 12, 2]}
        />
      ))}
      <mesh rotation-x={-Math.PI / 2} position-y={0.02} receiveShadow={shadows}>
        <circleGeometry args={[7.5, groundSegments]} />
        <meshStandardMaterial
          ref={floor}
          color="#1a1028"
          roughness={0.35}
          metalness={0.55}
          emissive="#ff2bd6"
          emissiveIntensity={0.3}
        />
      </mesh>
    </>
  );
}
