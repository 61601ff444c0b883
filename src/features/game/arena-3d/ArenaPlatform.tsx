import { arenaWorldHeight, arenaWorldWidth } from '#runtime/rules/sharedCharacter.ts';

/** The floating platform. */
export function ArenaPlatform({ shadows, shadowMapSize }: { shadows: boolean; shadowMapSize: number }) {
  return (
    <>
      <hemisphereLight args={['#e8f6ff', '#53685f', 2]} />
      <directionalLight
        position={[-12, 20, -8]}
        intensity={2.4}
        castShadow={shadows}
        shadow-mapSize={[shadowMapSize, shadowMapSize]}
        shadow-normalBias={0.016}
      >
        <orthographicCamera attach="shadow-camera" args={[-19, 19, 19, -19, 0.5, 55]} />
      </directionalLight>
      <mesh position-y={-0.35} receiveShadow>
        <boxGeometry args={[arenaWorldWidth, 0.7, arenaWorldHeight]} />
        <meshStandardMaterial color="#8fb0a6" />
      </mesh>
    </>
  );
}
