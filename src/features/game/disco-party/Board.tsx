/*
 * Puts the 3D dance scene, a layer for labels and the match clock on top of one another. The page
 * layer comes first: its element is stored in state, and only then is the canvas mounted and given
 * that element. The chosen quality sets the canvas's resolution, shadows and antialiasing, and the
 * music follows the match's status.
 */
import { Canvas } from '@react-three/fiber';
import { Suspense, useMemo, useRef, useState } from 'react';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { SceneReadySignal } from '#board-kit/loading/SceneReadySignal.tsx';
import { CornerClock } from '#board-kit/MatchClock.tsx';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import { gameCatalogue } from '#rules/catalogue.ts';
import type { DiscoPartyState } from '#rules/records/discoParty.ts';
import { dancerModelUrl } from './DiscoDancer.tsx';
import { DiscoPartyScene } from './DiscoPartyScene.tsx';
import { useDiscoMusic } from './useDiscoMusic.ts';

export { unlockDiscoPartyAudio as unlockAudio } from './music.ts';

const modelUrls = [dancerModelUrl];

export function Board(props: BoardProps<DiscoPartyState>) {
  const { currentUserId, matchStarted, nameByPlayerId, quality, state } = props;
  const { players, status } = state;
  // State and not a ref, because the element's arrival has to cause the render that mounts the
  // canvas.
  const [labelHost, setLabelHost] = useState<HTMLElement | null>(null);
  // The canvas has `quality` as its key, so a change builds a new one: antialiasing is fixed when
  // a WebGL context is created.
  const profile = useMemo(() => getGraphicsProfile(quality), [quality]);
  const prepareEffects = useRef(null);
  useDiscoMusic(matchStarted && status === 'playing');

  // The ready signal is outside the `Suspense`, so it is mounted while the scene still waits for
  // its assets.
  return (
    <div className="disco-party-board relative size-full touch-none select-none overflow-hidden bg-[#070312]">
      {labelHost && (
        <Canvas
          key={quality}
          dpr={profile.dpr}
          shadows={profile.shadows && 'percentage'}
          gl={{ antialias: profile.antialias, powerPreference: 'high-performance' }}
          camera={{ fov: 48, near: 0.1, far: 50, position: [0, 1.45, 5.6] }}
        >
          <Suspense fallback={null}>
            <DiscoPartyScene
              players={players}
              currentUserId={currentUserId}
              nameByPlayerId={nameByPlayerId}
              profile={profile}
              labelHost={labelHost}
            />
          </Suspense>
          <SceneReadySignal modelUrls={modelUrls} quality={quality} prepareEffects={prepareEffects} />
        </Canvas>
      )}
      <div ref={setLabelHost} className="pointer-events-none absolute inset-0 isolate overflow-hidden" />
      <CornerClock endsAt={state.endsAt} matchSeconds={gameCatalogue.disco_party.matchTimeLimitSeconds} />
    </div>
  );
}
