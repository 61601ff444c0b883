import { matchPath } from 'react-router';
import type { LobbyPhase, TutorialStep } from '#core/appTutorial/store.ts';

interface Phases {
  roomsPhase: 'list' | 'plus';
  lobbyPhase: LobbyPhase;
}

/** Id of the game of a rooms list page; undefined for other paths. */
export const roomsListGameId = (path: string) => matchPath('/games/:gameId/rooms', path)?.params.gameId;

const isLobby = (path: string) =>
  ['/rooms/:roomId', '/rooms/:roomId/lobby'].some((pattern) => matchPath(pattern, path) !== null);

/** The step depends on the page, so going back shows the earlier step again. */
export function tutorialStepFor(path: string, { roomsPhase, lobbyPhase }: Phases): TutorialStep | null {
  if (path === '/games') return 'home-start';
  if (path === '/games/list') return 'games-list';
  if (roomsListGameId(path)) return roomsPhase === 'plus' ? 'rooms-plus' : 'rooms-list';
  if (isLobby(path)) return lobbyPhase === 'start' ? 'lobby-start' : 'lobby-wait';
  return null;
}
