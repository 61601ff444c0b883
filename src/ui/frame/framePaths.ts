/*
 * Decides from the path alone how a page is framed.
 */
import { matchPath } from 'react-router';

/**
 * Patterns match the whole path: "/chat/17" is full screen, "/chat" is not.
 */
const focusPatterns = ['/rooms/:roomId', '/rooms/:roomId/lobby', '/rooms/:roomId/game', '/chat/:friendId'];
const picturePages = ['/shop', '/chat', '/notifications', '/profile', '/games'];

/** Full-screen pages, without header and navigation bar. */
export function isFocusPath(path: string): boolean {
  return focusPatterns.some((pattern) => matchPath(pattern, path));
}

export function showsBackgroundPicture(path: string): boolean {
  // The prefixes end in a slash, so "/chatter" does not count as a chat page.
  return picturePages.includes(path) || path.startsWith('/chat/') || path.startsWith('/games/');
}

export function isBackgroundDimmed(path: string): boolean {
  return (
    ['/shop', '/chat', '/games/list'].includes(path) ||
    path.startsWith('/chat/') ||
    matchPath('/games/:gameId/rooms', path) !== null
  );
}
