import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

interface ShareToFriendsSheetProps {
  open: boolean;
  onClose: () => void;
  /** Message body without a reply header. */
  message: string;
  /** UUID of a friend who is not offered. */
  excludeFriendId?: string;
}

export function ShareToFriendsSheet({ open, onClose }: ShareToFriendsSheetProps) {
  return <AppDialog open={open} onClose={onClose} avatarType={7} title="اشتراک‌گذاری" />;
}
