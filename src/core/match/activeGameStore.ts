import { createStore } from 'zustand/vanilla';
import type { GameFinishedMessage, GameState } from '#rules/records/match.ts';

export interface ActiveGameRecord {
  roomId: string;
  matchId: string;
  gameSlug: string;
  /** The latest confirmed state, or the one predicted after the user's last move. */
  state: GameState;
  /** The match still waits for players to load it. */
  loadingGate?: boolean;
}

interface ActiveGameState {
  activeGame: ActiveGameRecord | null;
  /** For the lobby's result dialog; not kept over a reload. */
  lastFinishedGame: GameFinishedMessage | null;
}

const storageKey = 'nuvaro:active-game';

function readActiveGame(): ActiveGameRecord | null {
  try {
    return JSON.parse(localStorage.getItem(storageKey) ?? 'null');
  } catch {
    return null;
  }
}

export const activeGameStore = createStore<ActiveGameState>()(() => ({
  activeGame: readActiveGame(),
  lastFinishedGame: null,
}));

export function setActiveGame(activeGame: ActiveGameRecord) {
  try {
    localStorage.setItem(storageKey, JSON.stringify(activeGame));
  } catch {
    // Without storage the server restores the match after a reload.
  }
  activeGameStore.setState({ activeGame });
}

export function clearActiveGame() {
  try {
    localStorage.removeItem(storageKey);
  } catch {
    // Storage that cannot be written has no record to remove.
  }
  activeGameStore.setState({ activeGame: null });
}

/** Lobby and game page both report the end, but only one of them may know the players. */
export function setLastFinishedGame(message: GameFinishedMessage) {
  const kept = activeGameStore.getState().lastFinishedGame;
  const isPoorer = kept?.matchId === message.matchId && kept.players?.length && !message.players?.length;
  const lastFinishedGame = isPoorer
    ? { ...message, players: kept.players, ownerId: message.ownerId ?? kept.ownerId }
    : message;
  activeGameStore.setState({ lastFinishedGame });
}

export function clearLastFinishedGame(matchId?: string) {
  const kept = activeGameStore.getState().lastFinishedGame;
  if (matchId === undefined || kept?.matchId === matchId)
    activeGameStore.setState({ lastFinishedGame: null });
}
