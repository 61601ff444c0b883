/*
 * Gives pageOnDemand a dynamic import that resolves to the DirectChat component.
 */
import { pageOnDemand } from '#ui/onDemand.tsx';

export const DirectChatPage = pageOnDemand(() =>
  import('./direct/DirectChat.tsx').then((module) => module.DirectChat),
);
