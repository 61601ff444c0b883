/*
 * Renders the staff list of users with its filter, row menus and dialogs. Rows, filter and account
 * actions come from the `tab` state passed in, while this component keeps only what is open: the
 * filter, the picture gallery, the presence history or the details. A menu click either calls an
 * action of `tab` or sets one of these states, and closing the dialog resets it.
 */
import { useState } from 'react';
import { displayNameOf } from '#people/names.ts';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';
import { ImageGallery } from '#ui/gallery/ImageGallery.tsx';
import { FilterButton } from '../lists/FilterButton.tsx';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { RowList } from '../lists/RowList.tsx';
import { UserDetailsDialog, type UserDetailsSection } from './details/UserDetailsDialog.tsx';
import { PresenceHistoryDialog } from './presence/PresenceHistoryDialog.tsx';
import { UserListFilterDialog } from './UserListFilterDialog.tsx';
import { UserRow, userRowHeight } from './UserRow.tsx';
import { countUserListFilter } from './userListFilter.ts';
import { avatarUrlsOrDefault } from './userTraits.ts';
import type { UsersTabState } from './useUsersTab.ts';

interface UsersTabProps {
  tab: UsersTabState;
}

export function UsersTab({ tab }: UsersTabProps) {
  const [isFilterOpen, setFilterOpen] = useState(false);
  // Null means that the gallery is closed.
  const [pictures, setPictures] = useState<string[] | null>(null);
  const [historyOf, setHistoryOf] = useState<AdminUserRecord | null>(null);
  // User and section are set together, so the items and friends entries share one dialog and
  // differ only in the section.
  const [details, setDetails] = useState<{ user: AdminUserRecord; section: UserDetailsSection } | null>(null);

  // Built for each row as it renders, so the labels follow that user's present flags: with
  // `superVip` true the entry offers removal, otherwise granting.
  const menuOf = (user: AdminUserRecord) => [
    { label: 'ویرایش', onClick: () => tab.edit.open(user) },
    { label: 'سابقهٔ حضور', onClick: () => setHistoryOf(user) },
    { label: 'آیتم‌ها', onClick: () => setDetails({ user, section: 'items' }) },
    { label: 'دوستان', onClick: () => setDetails({ user, section: 'friends' }) },
    {
      label: user.superVip ? 'حذف Super VIP' : 'اعطای Super VIP',
      onClick: () => tab.toggleUserSuperVip(user),
    },
    {
      label: user.botBanned ? 'غیرفعال کردن بن بات' : 'فعال کردن بن بات',
      onClick: () => tab.toggleUserBotBan(user),
    },
    {
      label: tab.deletingId === user.id ? 'در حال حذف...' : 'حذف',
      // While this user is being deleted, `deletingId` equals the id and only this row's label
      // shows progress.
      onClick: () => tab.deleteUser(user.id),
      variant: 'danger' as const,
    },
  ];

  // RowList is keyed by the filter's JSON. A filter with other values mounts a new list, without
  // the old one's state, while an equal filter in a new object keeps the list. The dialogs are
  // keyed by user id for the same reason: nothing loaded or typed for one user carries over to
  // another.
  return (
    <>
      <div className="flex items-center justify-between gap-2">
        <span className="ps-1 text-sm font-bold text-ink/70">
          {!tab.isLoading && tab.rows.length > 0 && `نمایش ${tab.shown.length} از ${tab.rows.length} کاربر`}
        </span>
        <FilterButton
          label="فیلتر کاربران"
          count={countUserListFilter(tab.filter)}
          onClick={() => setFilterOpen(true)}
        />
      </div>
      {tab.shown.length === 0 ? (
        <EmptyUsers tab={tab} />
      ) : (
        <>
          <RowList
            key={JSON.stringify(tab.filter)}
            rows={tab.shown}
            rowHeight={userRowHeight}
            keyOf={(user) => user.id}
          >
            {(user) => (
              <UserRow
                user={user}
                isComplete
                menu={menuOf(user)}
                onPictureClick={() => setPictures(avatarUrlsOrDefault(user.avatarUrl))}
              />
            )}
          </RowList>
          {historyOf && (
            <PresenceHistoryDialog
              key={historyOf.id}
              userId={historyOf.id}
              userName={displayNameOf(historyOf)}
              onClose={() => setHistoryOf(null)}
            />
          )}
        </>
      )}
      {details && (
        <UserDetailsDialog
          key={details.user.id}
          userId={details.user.id}
          userName={displayNameOf(details.user)}
          section={details.section}
          onClose={() => setDetails(null)}
        />
      )}
      {pictures && <ImageGallery images={pictures} onClose={() => setPictures(null)} />}
      <UserListFilterDialog
        open={isFilterOpen}
        filter={tab.filter}
        onApply={tab.setFilter}
        onClose={() => setFilterOpen(false)}
      />
    </>
  );
}

/**
 * The order of the checks matters. With 40 rows and none shown, the filter is the cause, even if a
 * load is running. Without rows, loading comes before an error, and an empty list is reported only
 * when neither applies.
 */
function EmptyUsers({ tab }: { tab: UsersTabState }) {
  if (tab.rows.length > 0) return <ListNotice text="کاربری با این فیلتر پیدا نشد." />;
  if (tab.isLoading) return <ListNotice text="Loading users..." />;
  return tab.error ? <ErrorNotice text={tab.error} /> : <ListNotice text="کاربری ثبت نشده است." />;
}
