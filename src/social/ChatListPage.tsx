/*
 * Gives pageOnDemand a dynamic import that resolves to the ChatList component.
 */
import { pageOnDemand } from '#ui/onDemand.tsx';

export const ChatListPage = pageOnDemand(() =>
  import('./list/ChatList.tsx').then((module) => module.ChatList),
);
