import { matchPath } from 'react-router';

export interface PagePlace {
  isRoom: boolean;
  isGame: boolean;
  isDirectChat: boolean;
  isBotFlow: boolean;
  /** Full screen, without the bottom navigation. */
  isFocus: boolean;
  isPager: boolean;
  isPanel: boolean;
  isRoomsList: boolean;
}

/** Properties of a path that determine its frame and which gates may cover it. */
export function getPagePlace(path: string): PagePlace {
  const matches = (pattern: string) => matchPath(pattern, path) !== null;
  const isRoom = matches('/rooms/:roomId') || matches('/rooms/:roomId/lobby');
  const isGame = matches('/rooms/:roomId/game');
  const isDirectChat = matches('/chat/:friendId');
  const isBotFlow = path === '/panel/bot-flow';
  return {
    isRoom,
    isGame,
    isDirectChat,
    isBotFlow,
    isFocus: isRoom || isGame || isDirectChat || isBotFlow,
    isPager: pagerIndexForPath(path) !== null,
    isPanel: path === '/panel' || path === '/observer-panel',
    isRoomsList: matches('/games/:gameId/rooms'),
  };
}

/**
 * Page to which the web payment gateway returns. Only its address names the order, so nobody is sent away from it before
 * he has signed in.
 */
export const isPaymentResult = (path: string): boolean => matchPath('/payment/result', path) !== null;

const pagerPaths = ['/shop', '/games', '/chat'];

export function pagerIndexForPath(path: string): number | null {
  const index = pagerPaths.indexOf(path);
  return index < 0 ? null : index;
}

/** Direction in which the background moves for pages beside the home page. */
export function getBackgroundPan(path: string): -1 | 0 | 1 {
  if (path === '/shop') return 1;
  return path.startsWith('/chat') ? -1 : 0;
}
