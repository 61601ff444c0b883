/*
 * Chooses between a loading note, a failure with retry, an empty note and the sorted rows, in that
 * order, from props alone. Removal is only passed through to each card.
 */
import type { FriendRecord } from '#rules/records/social.ts';
import { ListFailure, ListNote } from '#ui/panels/ListNote.tsx';
import { FriendCard } from './FriendCard.tsx';
import { sortFriends } from './friendOrder.ts';

interface FriendsListProps {
  friends: readonly FriendRecord[];
  isLoading: boolean;
  isError: boolean;
  errorMessage?: string;
  onRetry: () => void;
  onRemoveFriendRequest: (friend: FriendRecord) => void;
}

export function FriendsList({
  friends,
  isLoading,
  isError,
  errorMessage,
  onRetry,
  onRemoveFriendRequest,
}: FriendsListProps) {
  if (isLoading) return <ListNote title="در حال بارگذاری دوستان..." />;
  // Comes before the empty check, since a failed first load also arrives with an empty array and
  // would look like having no friends.
  if (isError) {
    return <ListFailure title="بارگذاری لیست دوستان ناموفق بود." message={errorMessage} onRetry={onRetry} />;
  }
  if (friends.length === 0) {
    return (
      <ListNote
        title="هنوز دوستی اضافه نشده"
        text="از دکمه پایین صفحه برای ارسال درخواست دوستی با شماره تماس یا آیدی کاربر استفاده کن."
      />
    );
  }
  return (
    <ul className="friend-rows">
      {sortFriends(friends).map((friend) => (
        <li key={friend.id}>
          <FriendCard friend={friend} onRemoveFriendRequest={onRemoveFriendRequest} />
        </li>
      ))}
    </ul>
  );
}
