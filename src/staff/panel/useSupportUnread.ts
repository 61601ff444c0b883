import { useQuery } from '@tanstack/react-query';
import { getChatSupportInbox } from '#core/rest/chat.ts';
import { readSessionToken } from '#core/session/store.ts';

const pollMs = 60_000;

interface SupportUnreadOptions {
  /** The open inbox keeps the shared cache entry current itself. */
  isInboxOpen: boolean;
  /** The first request lets the long list of the current tab go first. */
  isListLoading: boolean;
}

/** Whether a support conversation has unread messages. */
export function useSupportUnread({ isInboxOpen, isListLoading }: SupportUnreadOptions): boolean {
  const inbox = useQuery({
    queryKey: ['support-inbox'],
    queryFn: () => getChatSupportInbox(readSessionToken()),
    enabled: !isListLoading,
    staleTime: 0,
    refetchInterval: isInboxOpen ? false : pollMs,
  });
  return inbox.data?.some(({ unreadCount }) => unreadCount > 0) ?? false;
}
