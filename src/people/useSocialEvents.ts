/*
 * Connects the socket's social events to the query cache while a signed-in user is present and the
 * app is not paused. Messages, presence and read marks are patched straight into the cache, while
 * friends, requests and notifications are refetched. Each connection also triggers a catch-up,
 * because events sent during an absence are not replayed here. Incoming messages and new members
 * can additionally raise a notification.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { useLocation, useNavigate } from 'react-router';
import type { Socket } from 'socket.io-client';
import { useStore } from 'zustand';
import { getSocket } from '#core/channel.ts';
import { useLiveSessionToken } from '#core/session/sessionHooks.ts';
import { getStaffHomePath, sessionStore } from '#core/session/store.ts';
import type { ServerListeners } from '#rules/channel/messages.ts';
import type { DirectMessage, FriendRecord } from '#rules/records/social.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import {
  addDirectMessage,
  markMessagesSeen,
  patchPresence,
  reloadOpeningThreads,
  removeDirectMessage,
  replaceDirectMessage,
} from './chats/threadCache.ts';

/**
 * Imported on first use, which keeps the notification code out of the initial load.
 */
const loadNotifications = () => import('#core/notifications/messageNotifications.ts');

/** Updates cached people and conversations from socket messages, and shows notifications. */
export function useSocialEvents(isPaused: boolean) {
  const cache = useQueryClient();
  const navigate = useNavigate();
  const { pathname } = useLocation();
  const token = useLiveSessionToken();
  const userId = useStore(sessionStore, ({ user }) => user?.id);
  const role = useStore(sessionStore, ({ user }) => user?.role);

  // As an effect event it sees the current path and role without being a dependency. Otherwise
  // each navigation would remove and add all socket handlers.
  const notifyOfMessage = useEffectEvent(async ({ message, senderId }: DirectMessage) => {
    const { isViewingDirectChat, showDirectMessageNotification } = await loadNotifications();
    // No notification for a conversation that is already on screen.
    if (isViewingDirectChat(pathname, senderId)) return;
    // Taken from the cache without a request, so it is undefined until friends have been loaded.
    const friends = cache.getQueryData<FriendRecord[]>(['friends']);
    const onOpenChat = () => navigate(`/chat/${senderId}`);
    await showDirectMessageNotification({ senderId, message, friends, onOpenChat });
  });
  const notifyOfMember = useEffectEvent(async (fullName: string) => {
    const { showStaffNewMemberNotification } = await loadNotifications();
    await showStaffNewMemberNotification({ fullName, onOpen: () => navigate(getStaffHomePath(role)) });
  });

  useEffect(() => {
    // Pausing or signing out ends here after the cleanup has run, so no handlers stay attached.
    if (!token || !userId || !role || isPaused) return;
    const viewer = { id: userId, role };
    /** Only the notification is lost when its code cannot be loaded. */
    const ignoreFailure = () => undefined;
    // Marks all queries whose key begins with this word as stale and refetches those in use.
    const refetch = (key: string) => cache.invalidateQueries({ queryKey: [key] });
    const handlers = {
      [socketEvents.roomChatBanChanged]: ({ chatBanUntil }) => {
        const { user, updateUser } = sessionStore.getState();
        // The store is read at event time. A ban is applied just when the same user is still
        // signed in and the value differs, which avoids a needless store update.
        if (user?.id === userId && user.chatBanUntil !== chatBanUntil) updateUser({ chatBanUntil });
      },
      [socketEvents.socialFriendsUpdated]: () => {
        refetch('friends');
        refetch('support-contact');
      },
      [socketEvents.socialNotificationsUpdated]: () => refetch('notifications'),
      [socketEvents.socialSentRequestsUpdated]: () => refetch('sentFriendRequests'),
      [socketEvents.socialPresence]: (presence) => patchPresence(cache, presence),
      [socketEvents.directChatNewMessage]: (message) => {
        // The cache is updated for sent and received messages alike, so the user's own messages
        // from another device appear too. The notification below is for the receiver alone.
        addDirectMessage(cache, viewer, message);
        if (message.receiverId === userId) notifyOfMessage(message).catch(ignoreFailure);
      },
      [socketEvents.directChatMessagesSeen]: (seen) => markMessagesSeen(cache, viewer, seen),
      [socketEvents.directChatMessageUpdated]: (message) => replaceDirectMessage(cache, viewer, message),
      [socketEvents.directChatMessageDeleted]: (message) => removeDirectMessage(cache, viewer, message),
      [socketEvents.staffNewMember]: ({ fullName }) => {
        // The role is checked here as well, so other users see nothing even if the event reaches
        // them.
        if (isStaffRole(role)) notifyOfMember(fullName).catch(ignoreFailure);
      },
    } satisfies Partial<ServerListeners>;
    const socket: Socket = getSocket(token);
    // Kept as one list so that the cleanup passes the very same functions to `off`; new closures
    // would not match and the handlers would pile up.
    const rows = Object.entries(handlers);
    for (const [event, handler] of rows) socket.on(event, handler);
    /** Loads what was sent while the socket was away. */
    const catchUp = () => {
      refetch('friends');
      void reloadOpeningThreads(cache);
      refetch('direct-chat');
      refetch('support-inbox');
    };
    socket.on('connect', catchUp);
    // An already connected socket will not fire `connect` for this listener, so the catch-up has
    // to be started by hand.
    if (socket.connected) catchUp();
    return () => {
      // Removes just these handlers. The socket itself is left open, since it is obtained from a
      // shared getter and not created here.
      socket.off('connect', catchUp);
      for (const [event, handler] of rows) socket.off(event, handler);
    };
  }, [cache, token, userId, role, isPaused]);
}
