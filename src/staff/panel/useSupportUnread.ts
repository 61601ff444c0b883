import { useQuery } from '@tanstack/react-query';
import { getChatSupportInbox } from '#core/rest/chat.ts';

const pollMs = 60_000;

/** Whether a support conversation has unread messages. The open inbox keeps the shared cache entry current itself. */
export function useSupportUnread(token: string, isInboxOpen: boolean): boolean {
  const inbox = useQuery({
    queryKey: ['support-inbox'],
    queryFn: () => getChatSupportInbox(token),
    staleTime: 0,
    refetchInterval: isInboxOpen ? false : pollMs,
  });
  return inbox.data?.some(({ unreadCount }) => unreadCount > 0) ?? false;
}
