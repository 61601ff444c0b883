/*
 * Lists the support conversations, refreshed every minute and whenever the window regains focus.
 * The stored filter acts twice: its welcome flag decides what is asked of the server, and the
 * whole filter is then applied to the answer in the browser. The outcome goes to a row list, or to
 * a notice when nothing is left. The dialog changes the filter, which leads back through the same
 * path.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { getChatSupportInbox } from '#core/rest/chat.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { SupportThread } from '#rules/records/social.ts';
import { FilterButton } from '../lists/FilterButton.tsx';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { QuietButton } from '../lists/QuietButton.tsx';
import { RowList } from '../lists/RowList.tsx';
import { useStoredFilter } from '../lists/storedFilter.ts';
import { SupportInboxFilterDialog } from './SupportInboxFilterDialog.tsx';
import { SupportThreadRow, supportThreadRowHeight } from './SupportThreadRow.tsx';
import {
  defaultSupportInboxFilter,
  filterSupportThreads,
  supportInboxFilterOptions,
  supportInboxFiltersKey,
} from './supportInboxFilter.ts';

interface SupportInboxProps {
  /** The panel to which a conversation leads back. */
  backTo: string;
}

const pollMs = 60_000;
/**
 * One shared array, so that `useMemo` sees the same value on each render without data.
 */
const noThreads: SupportThread[] = [];
const isConversation = ({ hasOnlyWelcomeMessage }: SupportThread) => !hasOnlyWelcomeMessage;

/** Players' conversations with the support account. */
export function SupportInbox({ backTo }: SupportInboxProps) {
  const [filter, setFilter] = useStoredFilter(supportInboxFiltersKey, defaultSupportInboxFilter);
  const [isFilterOpen, setFilterOpen] = useState(false);
  const { showWelcomeOnlyThreads } = filter;
  // The two settings of the welcome flag fetch different lists and need separate cache entries.
  // The unread setting is not in the key, because it only narrows what is already loaded.
  const inbox = useQuery({
    queryKey: showWelcomeOnlyThreads ? ['support-inbox', 'welcomes'] : ['support-inbox'],
    queryFn: async ({ client }) => {
      // With the flag on, this single request serves both entries: the full list is returned for
      // this query, and the one without welcomes is written to the plain key.
      const loaded = await getChatSupportInbox(readSessionToken(), showWelcomeOnlyThreads);
      // The panel's unread dot reads the list without them.
      if (showWelcomeOnlyThreads) client.setQueryData(['support-inbox'], loaded.filter(isConversation));
      return loaded;
    },
    placeholderData: keepPreviousData,
    staleTime: 0,
    refetchOnMount: 'always',
    refetchOnWindowFocus: 'always',
    refetchInterval: pollMs,
  });
  const threads = inbox.data ?? noThreads;
  // While a new key loads, the former list stands in for it. Filtering here hides its welcome
  // threads at once when the flag is turned off, before the new answer arrives.
  const shown = useMemo(() => filterSupportThreads(threads, filter), [threads, filter]);

  // True only before the first list; a later change of the flag keeps the old rows on screen.
  if (inbox.isPending) return <ListNotice text="در حال بارگذاری پیام‌های پشتیبانی..." />;
  if (inbox.isError) {
    return <ErrorNotice text={messageOf(inbox.error, 'بارگذاری اینباکس پشتیبانی ناموفق بود.')} />;
  }
  // The list's key contains the filter, so a changed filter mounts a fresh list instead of reusing
  // the old one's state. The notice says that no conversations exist yet only when the welcomes
  // were asked for too and the server's list is empty; otherwise it says there is nothing to show.
  return (
    <>
      <div className="flex items-center justify-between gap-2">
        <QuietButton disabled={inbox.isFetching} onClick={() => inbox.refetch()}>
          {inbox.isFetching ? '...' : 'بروزرسانی'}
        </QuietButton>
        <FilterButton
          label="فیلتر گفت‌وگوهای پشتیبانی"
          count={supportInboxFilterOptions.filter(({ key }) => filter[key]).length}
          onClick={() => setFilterOpen(true)}
        />
      </div>
      {shown.length > 0 ? (
        <RowList
          key={JSON.stringify(filter)}
          rows={shown}
          rowHeight={supportThreadRowHeight}
          keyOf={({ user }) => user.id}
        >
          {(thread) => <SupportThreadRow thread={thread} backTo={backTo} />}
        </RowList>
      ) : (
        <ListNotice
          text={
            threads.length > 0 || !showWelcomeOnlyThreads
              ? 'هیچ گفت‌وگویی برای نمایش وجود ندارد.'
              : 'هنوز هیچ گفت‌وگوی پشتیبانی وجود ندارد.'
          }
        />
      )}
      <SupportInboxFilterDialog
        open={isFilterOpen}
        filter={filter}
        onApply={setFilter}
        onClose={() => setFilterOpen(false)}
      />
    </>
  );
}
