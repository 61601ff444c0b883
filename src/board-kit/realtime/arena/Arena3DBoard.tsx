/*
 * Joins the network stream, the player's input and the 3D view of an arena game. Snapshots go from
 * the channel into the playback buffer, which the scene receives; input collects in a mutable
 * controls object, which is polled at the arena's tick rate and sent back. The scene reports the
 * pose of the user's character, and games that send poses add it to those messages. Values that
 * change often stay in refs and mutable objects, so they cause no React render.
 */
import { Canvas } from '@react-three/fiber';
import { type ReactNode, type Ref, Suspense, useEffect, useMemo, useRef, useState } from 'react';
import { preloadGameAudioUrls, unlockGameAudioPlayback } from '#core/audio/gameAudio.ts';
import { getSocket } from '#core/channel.ts';
import { readSessionToken } from '#core/session/store.ts';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ArenaPlayerPose, CharacterSnapshot, RealtimeArenaState } from '#rules/records/realtime.ts';
import { arenaTickHz } from '#rules/sharedCharacter.ts';
import type { BoardProps } from '../../boardProps.ts';
import { useWrittenMessages } from '../../seats/nameTag.ts';
import type { OwnMovement } from '../ownCharacter.ts';
import type { SnapshotBuffer } from '../snapshotBuffer.ts';
import { listenToSnapshots, sendInputs } from '../stream.ts';
import { ActionButton } from './ActionButton.tsx';
import type { ArenaOrbit } from './ArenaFollowCamera.tsx';
import { ArenaScene } from './ArenaScene.tsx';
import { ArenaControls } from './arenaControls.ts';
import type { ArenaGame } from './arenaGame.ts';
import { arenaFootstepSounds } from './footsteps.ts';
import { orbitDrag } from './orbitDrag.ts';
import { RealtimeJoystick } from './RealtimeJoystick.tsx';
import { useArenaKeys } from './useArenaKeys.ts';

/**
 * The playback buffer and the game are effect dependencies, so passing new objects on each render
 * would restart the stream or the sending of input.
 */
export interface Arena3DBoardProps extends BoardProps<RealtimeArenaState> {
  game: ArenaGame;
  /** Create it once per mounted board. */
  playback: SnapshotBuffer;
  /** Moves the user's own character. Create it once per mounted board. */
  own: OwnMovement;
  /** The place around the characters, as react-three-fiber elements. */
  environment: ReactNode;
  /** Elements over the 3D view, such as the score. */
  overlay?: ReactNode;
  /** The stick and the buttons. */
  controlsRef?: Ref<HTMLDivElement>;
  /** False while the game gives the user no control, for example after he has fallen. */
  canMove?: boolean;
  /** UUID of the player to watch instead of the user. */
  watchedId?: UserId | null;
  /** Called with each snapshot that is newer than the last one. */
  onSnapshot?: (snapshot: CharacterSnapshot) => void;
  /** Called at first and after every reconnection, when the stream of snapshots starts again. */
  onStreamStart?: () => void;
}

/** The board of all games in which the 3D characters move freely. */
export function Arena3DBoard(props: Arena3DBoardProps) {
  const {
    canMove = true,
    currentUserId,
    game,
    inputEnabled,
    matchId,
    matchStarted,
    onSnapshot,
    onStreamStart,
  } = props;
  const { paused, playback, quality, roomId, state, watchedId } = props;
  const { players, status } = state;
  const { canJump, slug } = game;
  // Once: while the player signs out, a later render would connect without a token.
  const [channel] = useState(() => getSocket(readSessionToken()));

  const ownPlace = players.findIndex(({ id }) => id === currentUserId);
  // A spectator has place -1 and is given the first player's place for the camera, while isPlaying
  // stays false and no input is sent for him.
  const cameraPlace = Math.max(0, ownPlace);
  const isPlaying = status === 'playing' && ownPlace >= 0 && canMove;
  // Two levels: while isPlaying holds, messages go on being sent, but without isActive they carry
  // no movement and no jump.
  const isActive = inputEnabled && isPlaying;
  // Undefined while there are no players, in which case the canvas is not mounted.
  const followId = watchedId ?? players[cameraPlace]?.id;

  // Held in state for its stable identity, not for rendering: its fields are changed in place.
  const [controls] = useState(() => new ArenaControls());
  const [orbit] = useState<ArenaOrbit>(() => {
    // The starting direction is taken once, at the first render; players who join later do not
    // turn the camera. The count is at least 1 even when the list is still empty.
    const { yaw } = game.spawn(cameraPlace, Math.max(1, players.length));
    return { yaw, renderedYaw: yaw, pitch: game.camera.pitch };
  });
  const ownPose = useRef<ArenaPlayerPose | null>(null);
  // State rather than a ref, because the canvas waits for this element and its arrival must cause
  // a render.
  const [labelHost, setLabelHost] = useState<HTMLElement | null>(null);

  const heard = useRef({ onSnapshot, onStreamStart });
  // The listener below reads the callbacks through this ref, so a parent that passes new functions
  // on each render does not restart the stream.
  heard.current = { onSnapshot, onStreamStart };
  useEffect(
    () =>
      listenToSnapshots(
        channel,
        { gameSlug: slug, matchId, roomId },
        {
          onStart() {
            playback.reset();
            // The old pose belongs to the stream before the restart. Until the scene reports a new
            // one, games that send poses send nothing.
            ownPose.current = null;
            heard.current.onStreamStart?.();
          },
          onSnapshot(snapshot) {
            // A snapshot that the buffer does not accept is not passed on. Its arrival is timed
            // with the same clock that seenAt is asked with below.
            if (playback.push(snapshot, performance.now())) heard.current.onSnapshot?.(snapshot);
          },
        },
      ),
    [channel, slug, matchId, roomId, playback],
  );

  // Keeps the function of the first render, which stays valid because controls and orbit are never
  // replaced.
  const readMove = useRef(() => controls.move(orbit));
  useEffect(() => {
    if (!isPlaying) return;
    // What sendInputs returns becomes the effect's cleanup, so a change of match or activity ends
    // the old sender before another starts.
    return sendInputs(channel, { matchId, roomId }, 1000 / arenaTickHz, () => {
      const pose = ownPose.current;
      if (game.sendsPose && !pose) return null;
      const { x, z } = isActive ? readMove.current() : { x: 0, z: 0 };
      // takeJump comes first so that it is called on each tick; after isActive, the short circuit
      // would skip it while input is off.
      const fire = controls.takeJump() && isActive && canJump;
      // For games that do not send poses this is false, and spreading false adds no fields.
      const claim = game.sendsPose &&
        pose && { arena3DPose: pose, seenAt: playback.seenAt(performance.now()) };
      // The ground plane's z is sent under the name moveY.
      return { moveX: x, moveY: z, fire, ...claim };
    });
  }, [channel, matchId, roomId, isPlaying, isActive, canJump, game, controls, playback]);

  useWrittenMessages(props.floatingMessages);
  useArenaKeys(controls, channel, isActive, canJump);
  const drag = orbitDrag(controls, orbit, game.camera, inputEnabled);

  const isHeard = game.hasFootsteps && status === 'playing';
  useEffect(() => {
    if (!isHeard) return;
    void preloadGameAudioUrls(arenaFootstepSounds);
    // Browsers hold back sound until the user acts. Listening in the capture phase at the window
    // notices the gesture even if an element stops the event from spreading.
    const unlock = () => void unlockGameAudioPlayback();
    window.addEventListener('pointerup', unlock, true);
    window.addEventListener('keydown', unlock, true);
    return () => {
      window.removeEventListener('pointerup', unlock, true);
      window.removeEventListener('keydown', unlock, true);
    };
  }, [isHeard]);

  // Antialiasing is fixed when a WebGL context is created, so the canvas below has it as its key
  // and is rebuilt when it changes. Pixel ratio and shadows are passed as ordinary props.
  const { antialias, dpr, shadows } = useMemo(() => getGraphicsProfile(quality), [quality]);
  return (
    <div
      className={`arena-3d-board relative size-full touch-none select-none overflow-hidden ${game.background}`}
      {...drag}
    >
      {labelHost && followId && (
        <Canvas
          key={String(antialias)}
          dpr={dpr}
          shadows={shadows && 'percentage'}
          gl={{ antialias, powerPreference: 'high-performance' }}
          camera={{ near: 0.08, far: 140, fov: 55 }}
        >
          <Suspense fallback={null}>
            <ArenaScene
              game={game}
              players={players}
              nameByPlayerId={props.nameByPlayerId}
              currentUserId={currentUserId}
              followId={followId}
              orbit={orbit}
              playback={playback}
              own={props.own}
              readLocalMove={() => (isActive ? readMove.current() : undefined)}
              reportLocalPose={(pose) => {
                // Stored in a ref, so that a report from the scene does not render the board
                // again; the next input tick reads it.
                ownPose.current = pose;
              }}
              quality={quality}
              hasFootsteps={isHeard && matchStarted && !paused}
              labelHost={labelHost}
              environment={props.environment}
            />
          </Suspense>
        </Canvas>
      )}
      <div ref={setLabelHost} className="pointer-events-none absolute inset-0 isolate overflow-hidden" />
      {props.overlay}
      {isActive && (
        <div
          ref={props.controlsRef}
          className="absolute inset-x-0 -mb-3 flex items-center justify-center py-3"
          style={{ bottom: 'calc(4.5rem + max(0.75rem, env(safe-area-inset-bottom)))' }}
        >
          <RealtimeJoystick
            size={100}
            label="جویاستیک حرکت"
            onChange={(value) => {
              // Written straight into the controls, so moving the stick causes no render.
              controls.stick = value;
            }}
          />
          {canJump && (
            <ActionButton
              text="پرش"
              className="absolute left-[calc(50%+4.25rem)]"
              onPress={() => controls.requestJump()}
            />
          )}
        </div>
      )}
    </div>
  );
}
