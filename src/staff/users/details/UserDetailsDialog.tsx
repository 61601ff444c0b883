/*
 * Shows either a user's items or their friends under the user's name. The dialog is open for as
 * long as it is mounted, so the parent closes it by no longer rendering it.
 */
import type { UserId } from '#rules/records/ids.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { UserFriendsList } from './UserFriendsList.tsx';
import { UserItemsList } from './UserItemsList.tsx';

export type UserDetailsSection = 'items' | 'friends';

interface UserDetailsDialogProps {
  userId: UserId;
  userName: string;
  section: UserDetailsSection;
  onClose: () => void;
}

export function UserDetailsDialog({ userId, userName, section, onClose }: UserDetailsDialogProps) {
  // The two lists are separate components, so changing the section mounts the other one, which
  // loads its own data.
  const List = section === 'items' ? UserItemsList : UserFriendsList;
  return (
    <AppDialog open onClose={onClose} title={section === 'items' ? 'آیتم‌های کاربر' : 'دوستان کاربر'}>
      <p className="mb-3 truncate text-center text-lg font-extrabold">{userName}</p>
      <List userId={userId} />
    </AppDialog>
  );
}
