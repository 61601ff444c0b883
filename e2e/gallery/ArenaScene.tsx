/*
 * Shows five still characters close together in an arena game's real scene, so that their looks
 * and name labels can be judged without a server. The `game` parameter chooses the arena, and its
 * `spawn` is replaced by the fixed places of `crowd`. Nothing feeds the snapshot buffer or reports
 * a local move, so the characters stay where they spawn.
 */
import { Canvas } from '@react-three/fiber';
import { Suspense, useState } from 'react';
import { ArenaScene as Arena } from '#board-kit/realtime/arena/ArenaScene.tsx';
import type { ArenaGame } from '#board-kit/realtime/arena/arenaGame.ts';
import { OwnCharacter } from '#board-kit/realtime/ownCharacter.ts';
import { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { ArenaPlatform } from '#features/game/arena-3d/ArenaPlatform.tsx';
import { arena } from '#features/game/arena-3d/arena.ts';
import { floor } from '#features/game/color-floor/floor.ts';
import { volleyballGame } from '#features/game/volleyball/volleyballGame.ts';
import type { CharacterPlayer } from '#rules/records/realtime.ts';

/** The camera follows the first one, whom two of the others would hide. */
const crowd: [name: string, x: number, z: number][] = [
  ['آرش', 0, 0],
  ['سارا', 0.15, -1.1],
  ['مهدی', -0.45, -1.7],
  ['نیکا', 1.4, -0.6],
  ['کیان', -1.2, 1.5],
];
/**
 * The seat is the index in `crowd`, which ties each player to the place that `spawn` looks up.
 */
const players = crowd.map(
  ([name], seatIndex): CharacterPlayer => ({
    id: name,
    userId: name,
    avatarUrl: null,
    seatIndex,
    skinItemId: null,
  }),
);
const games: ArenaGame[] = [arena, floor, volleyballGame];

/** Characters who stand close together, without a server: `game` is a URL parameter. */
export function ArenaScene() {
  const wanted = new URLSearchParams(location.search).get('game');
  // Created in the state's initialiser, so each further render goes on with the same buffer
  // instead of a new one.
  const [playback] = useState(() => new SnapshotBuffer());
  const [own] = useState(() => new OwnCharacter());
  // State and not a ref: the canvas needs the element for its labels, and setting it causes the
  // second render, in which the canvas first appears.
  const [labelHost, setLabelHost] = useState<HTMLElement | null>(null);
  // Settled on the first render. An unknown or absent slug falls back to `arena`, and a place
  // beyond the five gets the origin, so place 1 stands at (0.15, -1.1) and place 7 at (0, 0).
  const [game] = useState<ArenaGame>(() => ({
    ...(games.find(({ slug }) => slug === wanted) ?? arena),
    spawn: (place) => ({
      x: crowd[place]?.[1] ?? 0,
      y: 0,
      z: crowd[place]?.[2] ?? 0,
      yaw: 0,
      motion: 'idle',
    }),
  }));
  return (
    <div className="fixed inset-0 bg-[#b9cfc7]">
      {labelHost && (
        <Canvas shadows="percentage" camera={{ near: 0.08, far: 140, fov: 55 }}>
          <Suspense fallback={null}>
            <Arena
              game={game}
              players={players}
              nameByPlayerId={new Map()}
              currentUserId={null}
              followId={players[0]?.id}
              orbit={{ yaw: 0, renderedYaw: 0, pitch: game.camera.pitch }}
              playback={playback}
              own={own}
              readLocalMove={() => undefined}
              reportLocalPose={() => {}}
              quality="high"
              hasFootsteps={false}
              labelHost={labelHost}
              environment={<ArenaPlatform shadows shadowMapSize={1024} />}
            />
          </Suspense>
        </Canvas>
      )}
      <div ref={setLabelHost} className="pointer-events-none absolute inset-0 isolate overflow-hidden" />
    </div>
  );
}
