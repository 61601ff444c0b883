/*
 * Decides which support threads an inbox lists. The two switches act independently and a thread
 * must pass both, so the defaults hide welcome-only threads but keep read ones.
 */
import type { SupportThread } from '#rules/records/social.ts';

export interface SupportInboxFilter {
  showWelcomeOnlyThreads: boolean;
  unreadOnly: boolean;
}

export const supportInboxFiltersKey = 'nuvaro:admin-support-inbox-filters';

export const defaultSupportInboxFilter: SupportInboxFilter = {
  showWelcomeOnlyThreads: false,
  unreadOnly: false,
};

export const supportInboxFilterOptions = [
  { key: 'showWelcomeOnlyThreads', label: 'نمایش گفت‌وگوهای تک‌پیامِ خوش‌آمدگویی' },
  { key: 'unreadOnly', label: 'فقط پیام‌های خوانده‌نشده' },
] as const;

/**
 * With the defaults, a thread whose only message is the welcome is dropped even at unreadCount 2.
 */
export const filterSupportThreads = (threads: readonly SupportThread[], filter: SupportInboxFilter) =>
  threads.filter(
    ({ hasOnlyWelcomeMessage, unreadCount }) =>
      (filter.showWelcomeOnlyThreads || !hasOnlyWelcomeMessage) && (!filter.unreadOnly || unreadCount > 0),
  );
