import { useEffect, useLayoutEffect, useState } from 'react';
import { useStore } from 'zustand';
import {
  beginBoardLoad,
  beginGraphicsProbe,
  boardLoadStore,
  finishGraphicsProbe,
  isBoardReady,
  markBoardReady,
} from '#board-kit/loading/boardLoadStore.ts';
import { useIsTutorialSeen } from '#board-kit/seenTutorials.ts';
import { getSocket } from '#core/channel.ts';
import type { ActiveGameRecord } from '#core/match/activeGameStore.ts';
import { settingsStore } from '#core/settings/store.ts';
import { preloadGameAssets } from '#features/game/gameAssets.ts';
import { findGame } from '#features/game/games.ts';
import { loadPatiently } from '#media/patientLoad.ts';
import { isTool } from '#rules/catalogue.ts';
import { firstTutorialOf } from '#rules/firstTutorials.ts';
import type { MatchReference } from '#rules/records/match.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { emit } from '../../visit/roomVisit.ts';
import type { MatchPage } from '../matchPage.ts';

/** A board that has not reported by then counts as ready. */
const boardWatchdogMs = 15_000;

/** True when the match waits for the board's first frames, as rendering it is expensive. */
export const isHeavyGame = (gameSlug: string | undefined) => findGame(gameSlug)?.isHeavy ?? false;

/** Id of the match once its media are loaded; null before. */
function useLoadedMatch(matchId: string | undefined, gameSlug: string | undefined): string | null {
  const [loadedMatchId, setLoadedMatchId] = useState<string | null>(null);
  useEffect(() => {
    if (!matchId || !gameSlug || isTool(gameSlug)) return;
    let isCurrent = true;
    // The server starts the match at the gate's deadline even if this player is not ready.
    const goesOn = (_failures: number, error: unknown) => {
      console.warn('[GamePage] game media did not load', error);
      return isCurrent;
    };
    loadPatiently(() => preloadGameAssets(gameSlug), goesOn).then(
      () => {
        if (isCurrent) setLoadedMatchId(matchId);
      },
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [matchId, gameSlug]);
  return loadedMatchId;
}

/**
 * Loads the match's game and tells the server when this player is ready to play. Returns true while the loading gate is
 * shown.
 */
export function useLoadingGate(page: MatchPage, game: ActiveGameRecord | null): boolean {
  const { roomId, token, userId, store } = page;
  const matchId = game?.matchId;
  const gameSlug = game?.gameSlug;
  const gate = useStore(store, (state) => state.gate);
  const isShown = gate !== null && gate.matchId === matchId && !isTool(gate.gameSlug);
  const hasLoaded = useLoadedMatch(matchId, gameSlug) === matchId;
  const hasReadTutorial = useIsTutorialSeen(firstTutorialOf(gameSlug));
  const isHeavy = isHeavyGame(gameSlug);
  const isReady = useStore(boardLoadStore, isBoardReady);
  const loadId = useStore(boardLoadStore, (load) => load.loadId);

  useLayoutEffect(() => {
    if (matchId) beginBoardLoad();
  }, [matchId]);

  // The board measures its frames behind the gate, beginning with the best quality.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each match measures anew
  useLayoutEffect(() => {
    const { graphicsQualityManual, applyAutoGraphicsQuality } = settingsStore.getState();
    if (!isShown || !isHeavy || graphicsQualityManual) return;
    applyAutoGraphicsQuality('high');
    beginGraphicsProbe();
    return finishGraphicsProbe;
  }, [matchId, isHeavy, isShown]);

  useEffect(() => {
    if (!hasLoaded || !isHeavy || isReady) return;
    const timer = setTimeout(() => {
      const load = boardLoadStore.getState();
      if (load.loadId !== loadId || isBoardReady(load)) return;
      if (load.graphicsProbePending) settingsStore.getState().applyAutoGraphicsQuality('optimized');
      markBoardReady();
    }, boardWatchdogMs);
    return () => clearTimeout(timer);
  }, [hasLoaded, isHeavy, isReady, loadId]);

  useEffect(() => {
    if (!gate || !isShown || !hasLoaded || !hasReadTutorial || (isHeavy && !isReady)) return;
    if (gate.players.some((player) => player.userUuid === userId && player.isReady)) return;
    const match: MatchReference = { roomId, matchId: gate.matchId };
    const report = () => emit({ token }, socketEvents.gameClientReady, match);
    const socket = getSocket(token);
    socket.on('connect', report);
    if (socket.connected) report();
    return () => {
      socket.off('connect', report);
    };
  }, [gate, isShown, hasLoaded, hasReadTutorial, isHeavy, isReady, roomId, token, userId]);

  return isShown;
}
