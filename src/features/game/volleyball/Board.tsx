/*
 * Runs the volleyball match on the shared 3D arena board, with the beach court as its environment
 * and the ball outline and scoreboard laid over it. Snapshots reach `follow`, which plays their
 * new sounds and copies score and end time into React state. Movement does not pass through that
 * state: the court reads it from `playback` and `own`, the same two objects that the arena gets.
 * The outline and the controls are page elements, so their refs are handed into the court, which
 * moves the one and masks the other.
 */
import { useEffect, useRef, useState } from 'react';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { Arena3DBoard } from '#board-kit/realtime/arena/Arena3DBoard.tsx';
import { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { useMusicLoop } from '#board-kit/useMusicLoop.ts';
import { unlockGameAudioPlayback } from '#core/audio/gameAudio.ts';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import type { CharacterSnapshot, RealtimeArenaState } from '#rules/records/realtime.ts';
import { sideOfPlace } from '#rules/volleyball/court.ts';
import { outlineSize } from './beach/BallOutline.tsx';
import { VolleyballCourt } from './beach/VolleyballCourt.tsx';
import { OwnRunner } from './ownRunner.ts';
import { type Score, Scoreboard } from './Scoreboard.tsx';
import { beachMusicGain, beachMusicUrl, playVolleyballSound, preloadVolleyballSounds } from './sounds.ts';
import { volleyballGame } from './volleyballGame.ts';

export const unlockAudio = () => void unlockGameAudioPlayback();

export function Board(props: BoardProps<RealtimeArenaState>) {
  const { currentUserId, matchStarted, paused, quality, state } = props;
  const [playback] = useState(() => new SnapshotBuffer());
  const [own] = useState(() => new OwnRunner());
  const [score, setScore] = useState<Score>({ points: [0, 0], scoringSide: null });
  const [endsAt, setEndsAt] = useState<number | null>(null);
  // -1 for a spectator, who then gets no run arrow and no own side on the scoreboard.
  const ownPlace = state.players.findIndex(({ id }) => id === currentUserId);
  const ballOutline = useRef<HTMLDivElement>(null);
  const controls = useRef<HTMLDivElement>(null);
  /** Null until the first snapshot: sounds from before it are not played. */
  const lastSoundId = useRef<number | null>(null);

  const isHeard = state.status === 'playing' && matchStarted && !paused;
  useEffect(() => void preloadVolleyballSounds(), []);
  useMusicLoop(beachMusicUrl, beachMusicGain, isHeard);

  function follow(snapshot: CharacterSnapshot) {
    if (snapshot.gameSlug !== 'volleyball') return;
    const { points, scoringSide, sounds } = snapshot.data;
    const last = lastSoundId.current;
    // With 6 as the last id, a snapshot that lists 6 and 7 plays only 7.
    for (const { id, kind } of sounds) if (isHeard && last !== null && id > last) playVolleyballSound(kind);
    // Moves on even while nothing is heard, so that sounds from a pause are not played late. An
    // empty first list gives 0, no longer null, so that the next sounds count as new.
    lastSoundId.current = sounds.at(-1)?.id ?? last ?? 0;
    setEndsAt(snapshot.data.endsAt);
    // Points arrive as a new array; keeping the shown object when the values are equal spares a
    // render.
    setScore((shown) =>
      shown.points.join() === points.join() && shown.scoringSide === scoringSide
        ? shown
        : { points, scoringSide },
    );
  }

  return (
    <Arena3DBoard
      {...props}
      game={volleyballGame}
      playback={playback}
      own={own}
      controlsRef={controls}
      onSnapshot={follow}
      onStreamStart={() => {
        // Ids of a new stream may start low again; compared with the old last id they would stay
        // silent.
        lastSoundId.current = null;
      }}
      environment={
        <VolleyballCourt
          playback={playback}
          own={own}
          ballOutline={ballOutline}
          controls={controls}
          playerId={ownPlace < 0 ? null : currentUserId}
          {...getGraphicsProfile(quality)}
        />
      }
      overlay={
        <>
          <div
            ref={ballOutline}
            className="pointer-events-none invisible absolute top-0 left-0 z-[2001] rounded-full border-2 border-white/80 will-change-transform"
            style={{ width: outlineSize, height: outlineSize }}
          />
          <Scoreboard {...score} endsAt={endsAt} ownSide={ownPlace < 0 ? null : sideOfPlace(ownPlace)} />
        </>
      }
    />
  );
}
