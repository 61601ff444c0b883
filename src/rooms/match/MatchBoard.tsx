import { type Ref, Suspense, use } from 'react';
import type { BoardProps, TutorialHandle } from '#board-kit/boardProps.ts';
import { markBoardReady } from '#board-kit/loading/boardLoadStore.ts';
import { loadBoardModule } from '#features/game/boardModules.ts';
import { findGame } from '#features/game/games.ts';
import { useUnlockOnTouch } from '../visit/useUnlockOnTouch.ts';
import { GameCrashBoundary } from './GameCrashBoundary.tsx';

interface MatchBoardProps extends BoardProps {
  tutorialRef: Ref<TutorialHandle>;
}

function LoadedBoard({ tutorialRef, ...props }: MatchBoardProps) {
  const { state, matchId } = props;
  const loading = loadBoardModule(state.game);
  const module = loading && use(loading);
  useUnlockOnTouch(() => module?.unlockAudio?.());
  if (!module) return null;
  const { Board, Tutorial } = module;
  return (
    <>
      {Tutorial && <Tutorial hideButton ref={tutorialRef} />}
      <Board key={findGame(state.game)?.board?.staysMounted ? state.game : matchId} {...props} />
    </>
  );
}

/** Renders the board of the state's game; nothing while its code is loading. */
export function MatchBoard(props: MatchBoardProps) {
  const { state, matchId } = props;
  return (
    // A board with an error counts as ready, so that the others do not wait for it.
    <GameCrashBoundary label={state.game} resetKey={matchId} onError={markBoardReady}>
      <Suspense>
        <LoadedBoard key={state.game} {...props} />
      </Suspense>
    </GameCrashBoundary>
  );
}
