import { type Ref, Suspense, use } from 'react';
import { useStore } from 'zustand';
import type { BoardProps, TutorialHandle, TutorialProps } from '#board-kit/boardProps.ts';
import { boardLoadStore, isBoardReady, markBoardReady } from '#board-kit/loading/boardLoadStore.ts';
import { loadBoardModule } from '#features/game/boardModules.ts';
import { awaitGameAssets } from '#features/game/gameAssets.ts';
import { findGame } from '#features/game/games.ts';
import { useUnlockOnTouch } from '../visit/useUnlockOnTouch.ts';
import { GameCrashBoundary } from './GameCrashBoundary.tsx';
import { BoardLoading } from './loading/BoardLoading.tsx';

interface MatchBoardProps extends BoardProps, Pick<TutorialProps, 'isMatchWaiting'> {
  tutorialRef: Ref<TutorialHandle>;
}

function LoadedBoard({ isMatchWaiting, tutorialRef, ...props }: MatchBoardProps) {
  const { state, matchId } = props;
  const loading = loadBoardModule(state.game);
  // After a reload of the page. A heavy board loads its media itself, and the match waits for it.
  const media = findGame(state.game)?.isHeavy ? null : awaitGameAssets(state.game);
  const module = loading && use(loading);
  if (media) use(media);
  useUnlockOnTouch(() => module?.unlockAudio?.());
  if (!module) return null;
  const { Board, Tutorial } = module;
  return (
    <>
      {Tutorial && <Tutorial hideButton isMatchWaiting={isMatchWaiting} ref={tutorialRef} />}
      <Board key={findGame(state.game)?.board?.staysMounted ? state.game : matchId} {...props} />
    </>
  );
}

/** Covers the time between a board's code and its first frames, for boards that report them. */
function FirstFramesLoading({ gameSlug }: { gameSlug: string }) {
  const isReady = useStore(boardLoadStore, isBoardReady);
  return findGame(gameSlug)?.isHeavy && !isReady && <BoardLoading gameSlug={gameSlug} />;
}

/** Renders the board of the state's game. */
export function MatchBoard(props: MatchBoardProps) {
  const { state, matchId, matchStarted } = props;
  return (
    // A board with an error counts as ready, so that the others do not wait for it.
    <GameCrashBoundary label={state.game} resetKey={matchId} onError={markBoardReady}>
      <Suspense fallback={<BoardLoading gameSlug={state.game} />}>
        <LoadedBoard key={state.game} {...props} />
        {matchStarted && <FirstFramesLoading gameSlug={state.game} />}
      </Suspense>
    </GameCrashBoundary>
  );
}
