/*
 * Composes the arena's scene: fog and lights around the floor and the surroundings. The fog has
 * the sky's horizon colour, so that far rocks and water fade into the sky instead of ending at an
 * edge.
 */
import { Floor } from './Floor.tsx';
import { horizonColor, Surroundings } from './Surroundings.tsx';

interface ArenaPlatformProps {
  shadows: boolean;
  /** Width and height in pixels. */
  shadowMapSize: number;
}

/** A terrace with a mosaic, floating over a lagoon. */
export function ArenaPlatform({ shadows, shadowMapSize }: ArenaPlatformProps) {
  // The shadow camera covers 38 by 38 units; whatever lies outside casts no shadow.
  return (
    <>
      <fog attach="fog" args={[horizonColor, 23, 69]} />
      <hemisphereLight args={['#dff2ff', '#d9a888', 2]} />
      <directionalLight
        position={[-12, 20, -8]}
        color="#fff0d8"
        intensity={3}
        castShadow={shadows}
        shadow-mapSize={[shadowMapSize, shadowMapSize]}
        shadow-normalBias={0.016}
      >
        <orthographicCamera attach="shadow-camera" args={[-19, 19, 19, -19, 0.5, 55]} />
      </directionalLight>
      <Floor />
      <Surroundings />
    </>
  );
}
