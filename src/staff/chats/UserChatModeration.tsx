/*
 * Lets staff search, filter and open the direct chats between players. Typed text and the stored
 * filter form the query sent to the server, and its answer is copied into local state so the
 * previous list stays visible while the next one loads. That copy is filtered again locally, which
 * makes a change such as marking a chat as seen show without a new request. The open conversation
 * is a separate snapshot laid over the list.
 */
import { useMemo, useState } from 'react';
import { getAdminUserChats } from '#core/rest/staff/adminRooms.ts';
import type { UserChatPair } from '#rules/records/staffRooms.ts';
import { CheckRow } from '../lists/CheckRow.tsx';
import { FilterButton } from '../lists/FilterButton.tsx';
import { FilterDialog } from '../lists/FilterDialog.tsx';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { QuietButton } from '../lists/QuietButton.tsx';
import { RowList } from '../lists/RowList.tsx';
import { useStoredFilter } from '../lists/storedFilter.ts';
import { useSettled } from '../lists/useSettled.ts';
import { useStaffData } from '../lists/useStaffData.ts';
import { ConversationLayer } from './ConversationLayer.tsx';
import { UserChatRow, userChatRowHeight } from './UserChatRow.tsx';
import { UserConversation } from './UserConversation.tsx';
import {
  countUserChatFilter,
  defaultUserChatFilter,
  filterUserChats,
  userChatFiltersKey,
  userChatPairKey,
} from './userChatFilter.ts';

/**
 * Gives the state below its element type; a bare empty array would be inferred as never[].
 */
const noPairs: UserChatPair[] = [];

/** The server searches when nothing has been typed for so long. */
const typingPauseMs = 400;

/** The direct conversations between players. */
export function UserChatModeration() {
  /** Null until something was typed. */
  const [search, setSearch] = useState<string | null>(null);
  const [filter, setFilter] = useStoredFilter(userChatFiltersKey, defaultUserChatFilter);
  const [isFilterOpen, setFilterOpen] = useState(false);
  // A copy of the pair, so the conversation stays open even when its row leaves the list.
  const [selected, setSelected] = useState<UserChatPair | null>(null);
  const { unseenOnly } = filter;
  // The text is trimmed before it settles, so a trailing space starts no new search. The filter is
  // not delayed and takes effect at once.
  const wanted = { search: useSettled(search?.trim() ?? '', typingPauseMs), unseenOnly };
  const { data, ...list } = useStaffData({
    queryKey: ['admin-user-chats', wanted],
    // Uses the same object as the query key, so what is cached and what was asked for cannot drift
    // apart.
    load: (token) => getAdminUserChats(token, wanted),
    fallbackError: 'بارگذاری چت کاربران ناموفق بود.',
  });
  // The last list stays while another one is loaded, and when that fails.
  const [pairs, setPairs] = useState(noPairs);
  // Set during render, so React renders again with the new list before showing the old one. The
  // identity check ends the repetition: once both are the same array, nothing is set.
  if (data && data !== pairs) setPairs(data);
  // A conversation that was marked as seen leaves the list of the others at once.
  const shown = useMemo(() => filterUserChats(pairs, filter), [pairs, filter]);

  // Changes the held data on this side alone; it sends no request.
  const markSeen = (seen: UserChatPair) => {
    const key = userChatPairKey(seen);
    // The snapshot is not linked to the list, so its count has to be cleared separately.
    setSelected({ ...seen, unseenCount: 0 });
    // Builds a new array, which the identity check above then copies into pairs. Without loaded
    // data it does nothing.
    list.setData((held) =>
      held?.map((pair) => (userChatPairKey(pair) === key ? { ...pair, unseenCount: 0 } : pair)),
    );
  };

  // Used below the toolbar when no row is left to show; the unseen filter gets its own wording.
  const emptyText = () => {
    if (list.isLoading) return 'در حال بارگذاری چت کاربران...';
    return unseenOnly ? 'گفتگوی سین‌نخورده‌ای پیدا نشد.' : 'گفتگویی با این جستجو پیدا نشد.';
  };

  const content = () => {
    // The bare notices appear just while nothing was typed and the filter is off. Clearing the
    // search box leaves an empty string, not null, so the box stays mounted and keeps the focus,
    // and a filter without results can still be switched off.
    if (pairs.length === 0 && search === null && !unseenOnly) {
      if (list.isLoading) return <ListNotice text="در حال بارگذاری چت کاربران..." />;
      return list.error ? (
        <ErrorNotice text={list.error} />
      ) : (
        <ListNotice text="هنوز چتی بین کاربران ثبت نشده است." />
      );
    }
    // The list's key is the query, so a new search or filter remounts it and it starts from fresh
    // state, while a refresh of the same query does not. The empty text is held back when there is
    // an error, which already explains the missing rows.
    return (
      <>
        <div className="flex items-center gap-2">
          <input
            type="search"
            lang="fa"
            aria-label="جستجوی نام یا آیدی کاربر"
            placeholder="جستجوی نام یا آیدی کاربر"
            className="h-10 min-w-0 flex-1 rounded-xl bg-white px-3 text-base font-bold outline-deep placeholder:text-sm placeholder:text-ink/70"
            value={search ?? ''}
            onChange={(event) => setSearch(event.target.value)}
          />
          <FilterButton
            label="فیلتر گفتگوها"
            count={countUserChatFilter(filter)}
            onClick={() => setFilterOpen(true)}
          />
          <QuietButton disabled={list.isLoading} onClick={list.reload}>
            {list.isLoading ? '...' : 'بروزرسانی'}
          </QuietButton>
        </div>
        {list.error && <ErrorNotice text={list.error} />}
        {shown.length > 0 ? (
          <RowList
            key={JSON.stringify(wanted)}
            rows={shown}
            rowHeight={userChatRowHeight}
            keyOf={userChatPairKey}
          >
            {(pair) => <UserChatRow pair={pair} onClick={() => setSelected(pair)} />}
          </RowList>
        ) : (
          !list.error && <ListNotice text={emptyText()} />
        )}
      </>
    );
  };

  // The filter dialog stands outside content(), so it is not unmounted when that switches between
  // notices and the toolbar. Its checkbox edits a draft, and the filter itself changes through
  // onApply.
  return (
    <>
      <ConversationLayer
        conversation={
          selected && (
            <UserConversation
              key={userChatPairKey(selected)}
              pair={selected}
              onBack={() => setSelected(null)}
              onSeen={() => markSeen(selected)}
            />
          )
        }
      >
        {content()}
      </ConversationLayer>
      <FilterDialog
        open={isFilterOpen}
        title="فیلتر چت کاربران"
        filter={filter}
        defaults={defaultUserChatFilter}
        onApply={setFilter}
        onClose={() => setFilterOpen(false)}
      >
        {(draft, change) => (
          <CheckRow
            label="فقط پیام‌های سین‌نخورده"
            checked={draft.unseenOnly}
            onChange={(unseenOnly) => change({ unseenOnly })}
          />
        )}
      </FilterDialog>
    </>
  );
}
