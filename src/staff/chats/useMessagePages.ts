/*
 * Loads a conversation in pages of 20 and keeps them as one list. The newest page is fetched on
 * mounting, and each later call asks for messages before the oldest one held. Refs guard what
 * state would report too late: whether the component is still mounted and whether an older page is
 * on its way.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import type { ModeratedPage } from '#rules/records/staffRooms.ts';
import type { PageQuery } from '#rules/rest/staff/adminRooms.ts';
import { mergeChatMessages } from '#social/messages/messageList.ts';

const messagePageSize = 20;

/**
 * The messages of one conversation, oldest first, loaded page by page. Its component must be mounted anew for another
 * conversation, so that a late answer cannot show there.
 */
export function useMessagePages<Message extends { id: string; createdAt: string }>(
  load: (page: PageQuery) => Promise<ModeratedPage<Message>>,
) {
  const [messages, setMessages] = useState<Message[]>([]);
  const [hasMore, setHasMore] = useState(false);
  const [loading, setLoading] = useState<'first' | 'older' | null>('first');
  const [error, setError] = useState<string | null>(null);
  const isOpen = useRef(false);
  /** Scroll events come faster than renders. */
  const isLoadingOlder = useRef(false);

  const loadFirst = useEffectEvent(async () => {
    try {
      const page = await load({ limit: messagePageSize });
      if (!isOpen.current) return;
      setMessages(page.messages);
      setHasMore(page.hasMore);
    } catch (failure) {
      setError(messageOf(failure, 'بارگذاری پیام‌ها ناموفق بود.'));
    }
    setLoading(null);
  });
  // The flag is set here and not as the ref's initial value, so that it is true again if React
  // runs the cleanup and then the effect once more.
  useEffect(() => {
    isOpen.current = true;
    void loadFirst();
    return () => {
      isOpen.current = false;
    };
  }, []);

  const loadOlder = async () => {
    const [oldest] = messages;
    // Without a first message there is no time to page back from, so an empty list ends here.
    if (!oldest || !hasMore || isLoadingOlder.current) return;
    isLoadingOlder.current = true;
    setLoading('older');
    setError(null);
    try {
      const page = await load({ before: oldest.createdAt, limit: messagePageSize });
      if (!isOpen.current) return;
      // Merges into the list as it is when the answer arrives, not the one this call started with,
      // so changes made through setMessages meanwhile are not overwritten by an old copy.
      setMessages((held) => mergeChatMessages(page.messages, held));
      setHasMore(page.hasMore);
    } catch (failure) {
      setError(messageOf(failure, 'بارگذاری پیام‌های قبلی ناموفق بود.'));
    }
    isLoadingOlder.current = false;
    setLoading(null);
  };

  return { messages, setMessages, loading, error, loadOlder };
}
