/*
 * Lists a user's friends and the requests they have sent that await an answer, and lets staff
 * accept such a request on the receiver's behalf. One query loads both kinds, which are merged
 * into rows of one shape. Accepting sends a mutation and then invalidates the query, so the list
 * changes through a new load and not by a local edit.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import { ApiError } from '#core/rest/apiError.ts';
import { getAdminUserFriends, postAdminUserFriendRequestAccept } from '#core/rest/staff/adminUsers.ts';
import { readSessionToken } from '#core/session/store.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import type { PersonRecord } from '#rules/records/account.ts';
import type { UserId } from '#rules/records/ids.ts';
import { ErrorNotice, ListNotice } from '../../lists/ListNotice.tsx';
import { QuietButton } from '../../lists/QuietButton.tsx';
import { ListRetryNotice } from './ListRetryNotice.tsx';

interface UserFriendsListProps {
  userId: UserId;
}

interface FriendRow {
  /**
   * For a pending request this is the receiver, not the user whose list is open.
   */
  friend: PersonRecord;
  /** Set while the friend has not answered the user's request. */
  requestId?: string;
}

/** Somebody else has answered the request, or it was withdrawn. */
const isRequestGone = (error: Error | null) =>
  error instanceof ApiError && (error.statusCode === 404 || error.statusCode === 409);

export function UserFriendsList({ userId }: UserFriendsListProps) {
  const cache = useQueryClient();
  // Starts with a part common to all users, so that an acceptance can invalidate every cached
  // friends list by that prefix.
  const queryKey = ['admin-user-friends', userId];
  const friends = useQuery({
    queryKey,
    // The token is read at each request, so a retry uses the current session. The signal lets the
    // query abort a request that is no longer wanted. Without automatic retries a failure shows
    // the retry notice at once, and `gcTime: 0` drops the data when the dialog closes, so
    // reopening loads it anew.
    queryFn: ({ signal }) => getAdminUserFriends(userId, readSessionToken(), signal),
    retry: false,
    gcTime: 0,
  });
  // `onSuccess` returns the invalidation promise, so the mutation stays pending, with the buttons
  // disabled, until the refetch has settled.
  const acceptance = useMutation({
    mutationFn: (requestId: string) =>
      postAdminUserFriendRequestAccept(userId, requestId, readSessionToken()),
    // The receiver's list has changed too.
    onSuccess: () => cache.invalidateQueries({ queryKey: ['admin-user-friends'] }),
    onError: (error) => {
      // A 404 or 409 means that the row is out of date, so this user's list is reloaded. Other
      // errors leave it, and the request can be accepted again.
      if (isRequestGone(error)) void cache.invalidateQueries({ queryKey });
    },
  });

  // Tests for data first, so a background reload keeps the rows on screen. The notices appear only
  // when there is nothing to show yet.
  if (!friends.data) {
    return friends.isFetching ? (
      <ListNotice text="در حال دریافت دوستان…" />
    ) : (
      <ListRetryNotice onRetry={() => void friends.refetch()} />
    );
  }
  // Pending requests come first. Only they carry a `requestId`, which also decides whether a row
  // gets the button: two requests and three friends give five rows, two with a button.
  const rows: FriendRow[] = [
    ...friends.data.outgoingRequests.map(({ request, receiver }) => ({
      friend: receiver,
      requestId: request.id,
    })),
    ...friends.data.friends.map((friend) => ({ friend })),
  ];
  // All accept buttons are disabled while one request runs, and `variables` tells which row shows
  // the progress text.
  return (
    <>
      {acceptance.error && (
        <ErrorNotice
          text={
            isRequestGone(acceptance.error)
              ? translateServerMessage(acceptance.error.message)
              : 'قبول درخواست انجام نشد. دوباره امتحان کنید.'
          }
        />
      )}
      {rows.length === 0 && <ListNotice text="این کاربر دوست یا درخواست ارسالیِ در انتظاری ندارد." />}
      <ul className="divide-y divide-ink/10">
        {rows.map(({ friend, requestId }) => (
          <li key={requestId ?? friend.id} className="flex items-center gap-3 py-2">
            <UserAvatar size="sm" avatarUrl={friend.avatarUrl} alt="" />
            <span className="min-w-0 flex-1">
              <span className="block truncate text-sm font-bold">
                <bdi>{displayNameOf(friend)}</bdi>
              </span>
              <span className="block text-xs text-ink/70">
                <bdi dir="ltr">@{friend.userId}</bdi>
              </span>
              {requestId && <span className="block text-xs text-[#855408]">درخواست ارسالی · در انتظار</span>}
            </span>
            {requestId && (
              <QuietButton
                aria-label={`قبول کردن درخواست دوستی برای ${displayNameOf(friend)}`}
                disabled={acceptance.isPending}
                onClick={() => acceptance.mutate(requestId)}
              >
                {acceptance.isPending && acceptance.variables === requestId ? 'در حال قبول…' : 'قبول کردن'}
              </QuietButton>
            )}
          </li>
        ))}
      </ul>
    </>
  );
}
