/*
 * Puts together everything inside the canvas: lights, arena, players, bomb, explosion, beeps and
 * camera. The state says who is alive, holds the bomb or has won, while the presentation says
 * which throw or explosion is being seen at the moment; each player's motion comes from both.
 * Characters write their hands into a map that the bomb's carrier reads in its frames. Models wait
 * together in one `Suspense`, and the explosion stays outside it so that it does not wait for
 * them.
 */
import { type RootState, useFrame } from '@react-three/fiber';
import { type RefObject, Suspense, useRef, useState } from 'react';
import type { Object3D } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { seatColorAt } from '#board-kit/realtime/arena/arenaGame.ts';
import { getGameNow } from '#core/match/clock.ts';
import { type GraphicsQuality, getGraphicsProfile } from '#core/settings/graphics.ts';
import type { HotPotatoPlayer, HotPotatoState } from '#rules/hot-potato/state.ts';
import type { UserId } from '#rules/records/ids.ts';
import { computeHotPotatoFuse, getBeepIntervalMs } from '../fuse.ts';
import type { Presentation } from '../presentation.ts';
import type { GroundPoint } from '../ring.ts';
import { playBombSound } from '../sounds.ts';
import { BombCarrier } from './BombCarrier.tsx';
import { BombExplosion } from './BombExplosion.tsx';
import type { CameraRig } from './cameraRig.ts';
import { HotPotatoArena } from './HotPotatoArena.tsx';
import { type BombMotion, HotPotatoCharacter } from './HotPotatoCharacter.tsx';
import { HotPotatoPostEffects } from './PostEffects.tsx';

export interface HotPotatoSceneProps {
  /** As presented: without an explosion that waits for the bomb to land. */
  state: HotPotatoState;
  /**
   * Compared with the players' ids to mark the viewer's own figure; null marks nobody.
   */
  currentUserId: UserId | null;
  seats: ReadonlyMap<UserId, GroundPoint>;
  presentation: Presentation;
  quality: GraphicsQuality;
  /**
   * Made by the caller and advanced here once in each frame.
   */
  camera: CameraRig;
}

/** The bomb beeps faster and faster while its fuse burns. */
function BombBeepTicker({ state }: Pick<HotPotatoSceneProps, 'state'>) {
  // Kept across turns, so a pass neither repeats nor delays a beep by itself.
  const lastBeep = useRef(0);
  useFrame(() => {
    // An explosion that waits for the bomb to land is not in this state yet, so the beeps go on
    // until it is shown.
    if (state.status !== 'playing' || state.bombHolderUserId === null) return;
    const { fuseStarted, remainingSeconds } = computeHotPotatoFuse(state, getGameNow());
    // Two clocks: the game's clock fits the turn's start in the state, and this one measures the
    // gap between beeps.
    const now = performance.now();
    // The gap shrinks from 1000 ms when calm to 200 ms at urgency 5. When the fuse has run out it
    // stays at 200 ms until the state changes.
    if (
      !fuseStarted ||
      now - lastBeep.current < getBeepIntervalMs(remainingSeconds, state.beepPanicSeconds)
    ) {
      return;
    }
    lastBeep.current = now;
    playBombSound('beep');
  });
  return null;
}

export function HotPotatoScene(
  props: HotPotatoSceneProps & { prepareEffects: RefObject<((frame: RootState) => boolean) | null> },
) {
  const { state, seats, presentation, quality, camera: rig } = props;
  const { flight, throwing, explosion } = presentation;
  const { shadows, shadowMapSize, postFx } = getGraphicsProfile(quality);
  // Also decides whether the bomb has a light of its own.
  const isLit = postFx !== 'off';
  // One map for the scene's whole life. Filling it causes no render, which is enough because it is
  // read anew in each frame.
  const [hands] = useState(() => new Map<UserId, Object3D>());

  // The order counts: being out beats everything, and the winner celebrates even if a throw is
  // still marked.
  function motionOf({ id, isAlive }: HotPotatoPlayer): BombMotion {
    if (!isAlive) return 'Die';
    if (state.status === 'finished' && state.matchWinnerUserId === id) return 'Win';
    // The clip lasts 550 ms and the flight 500, so the receiver finishes the catch shortly after
    // the bomb lands.
    if (throwing?.fromId === id) return 'ThrowBomb';
    if (throwing?.toId === id) return 'ReceiveBomb';
    // The state names the receiver as holder as soon as the pass arrives, so the flight must be
    // over before the bomb counts as held.
    const hasBomb = !flight && state.status === 'playing' && state.bombHolderUserId === id;
    return hasBomb ? 'HoldBomb' : 'Idle';
  }

  // Null until the game is finished, and also when nobody won or the winner has no seat.
  const winner = (state.status === 'finished' && seats.get(state.matchWinnerUserId ?? '')) || null;
  useFrame(({ camera }, seconds) => {
    rig.step(camera, state, winner, seconds, getGameNow(), performance.now());
  }, frameOrder.camera);

  return (
    <>
      <color attach="background" args={['#6aa8cc']} />
      <hemisphereLight args={['#dceeff', '#a08c74', isLit ? 0.95 : 1]} />
      <ambientLight args={['#fff4e6', 0.65]} />
      <directionalLight
        position={[5, 12, 4]}
        args={['#fff1d6', isLit ? 1.5 : 1.35]}
        castShadow={shadows}
        shadow-mapSize={[shadowMapSize, shadowMapSize]}
        shadow-bias={-0.00025}
      >
        <orthographicCamera attach="shadow-camera" args={[-7, 7, 7, -7, 2, 28]} />
      </directionalLight>
      <directionalLight position={[-6, 4, -3]} args={['#a8c8f0', 0.6]} />
      <Suspense fallback={null}>
        <HotPotatoArena shadows={shadows} />
        {state.players.map(({ id, skinItemId, ...player }) => {
          // A player without a place in the ring is not drawn.
          const seat = seats.get(id);
          return (
            seat && (
              <HotPotatoCharacter
                key={id}
                playerId={id}
                seat={seat}
                skinItemId={skinItemId}
                color={seatColorAt(player.seatIndex)}
                motion={motionOf({ id, skinItemId, ...player })}
                isOwn={id === props.currentUserId}
                hands={hands}
                shadows={shadows}
              />
            )
          );
        })}
        <BombCarrier
          state={state}
          flight={flight}
          seats={seats}
          hands={hands}
          shadows={shadows}
          hasLight={isLit}
        />
      </Suspense>
      <BombExplosion
        explosion={explosion}
        seats={seats}
        hasPostEffects={isLit}
        prepareEffects={props.prepareEffects}
      />
      <BombBeepTicker state={state} />
      <HotPotatoPostEffects postFx={postFx} />
    </>
  );
}
