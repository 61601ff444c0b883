/*
 * Draws one friend as a card with avatar, display name, online state and a button. It keeps no
 * state: the parent supplies the button's text, whether it is disabled and what a click does.
 */
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import type { FriendRecord } from '#rules/records/social.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { CardPanel } from '#ui/panels/CardPanel.tsx';

interface FriendRowProps {
  /**
   * Its id goes to the avatar as userId, while its userId serves as the alt text; the two are
   * different identifiers.
   */
  friend: FriendRecord;
  buttonText: string;
  disabled: boolean;
  onClick: () => void;
}

/** A friend with a button, in the lists of friends to whom something can be sent. */
export function FriendRow({ friend, buttonText, disabled, onClick }: FriendRowProps) {
  // The min-w-0 lets the middle column shrink below its content's width, so a long name wraps
  // instead of pushing the button out.
  return (
    <CardPanel width="100%" height={72}>
      <span className="flex flex-1 items-center gap-2.5 px-2.5">
        <UserAvatar avatarUrl={friend.avatarUrl} userId={friend.id} alt={friend.userId} />
        <span className="min-w-0 flex-1">
          <bdi className="line-clamp-2 text-right text-[15px] leading-4.5 font-extrabold wrap-anywhere">
            {displayNameOf(friend)}
          </bdi>
          <span
            className={joinClasses(
              'block text-xs leading-4 font-bold',
              friend.isOnline ? 'text-[#1c6b12]' : 'text-ink/70',
            )}
          >
            {friend.isOnline ? 'آنلاین' : 'آفلاین'}
          </span>
        </span>
        <Button3D
          text={buttonText}
          color="green"
          width={96}
          height="40px"
          textClassName="whitespace-nowrap text-base"
          disabled={disabled}
          onClick={onClick}
        />
      </span>
    </CardPanel>
  );
}
