import { resultBannerDurationMs } from '#board-kit/GameFlashOverlay.tsx';
import { setLastFinishedGame } from '#core/match/activeGameStore.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { isPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { findGame } from '#features/game/games.ts';
import type { GameFinishedMessage } from '#rules/records/match.ts';
import { dropGate, leaveMatchFor, type MatchPage, readPageGame } from '../matchPage.ts';
import { hasRunOutOfTime, isEverybodyLost, planMatchEnd, readOutcome } from './matchResult.ts';

const noticeDurationMs = 8000;

/** Waits for the board's last animation, shows the result and leaves the page. Handles one match at a time. */
export function createMatchEnding(page: MatchPage) {
  const { roomId, store, userId } = page;
  let matchId: string | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  /** Cancels the planned ending, as another match has begun or the page is being left anyway. */
  const cancel = () => {
    clearTimeout(timer);
    matchId = null;
    store.setState({ outcome: null });
  };

  const keepResult = (message: GameFinishedMessage) => {
    dropGate(page);
    setLastFinishedGame(message);
    page.refreshResults();
  };

  const leave = (message: GameFinishedMessage) => {
    cancel();
    keepResult(message);
    const hasLeftRoom = isPendingRoomLeave(roomId) || isEverybodyLost(message);
    leaveMatchFor(page, hasLeftRoom ? '/games' : `/rooms/${roomId}`);
  };

  const finish = (message: GameFinishedMessage) => {
    const game = readPageGame(roomId);
    if ((game && game.matchId !== message.matchId) || matchId === message.matchId) return;
    const isLost = isEverybodyLost(message) || isPendingRoomLeave(roomId);
    const reason = hasRunOutOfTime(game) && findGame(message.gameSlug)?.timeLimitText;
    if (reason && !isLost) showToast(reason, 'info');
    if (message.notice) showToast(message.notice, 'info', noticeDurationMs);
    const plan = planMatchEnd(message, game);
    if (plan.kind === 'leave' || isLost) {
      leave(message);
      return;
    }
    cancel();
    // The match stays in the store, so that the board keeps showing the last position.
    matchId = message.matchId;
    keepResult(message);
    const leaveAfter = (ms: number) => {
      timer = setTimeout(() => leave(message), ms);
    };
    const showBanner = () => {
      store.setState({ outcome: readOutcome(message, userId) });
      leaveAfter(resultBannerDurationMs);
    };
    if (plan.kind === 'ending') leaveAfter(plan.durationMs);
    else if (plan.delayMs > 0) timer = setTimeout(showBanner, plan.delayMs);
    else showBanner();
  };

  return { finish, cancel, getMatchId: () => matchId };
}
