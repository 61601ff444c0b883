/*
 * Draws the top bar of a conversation: the back button and the partner's avatar, name, staff badge
 * and presence line. Until the partner is known, a general title stands in for the name and the
 * other details are left out. For a support contact, both the colour and the text of the presence
 * line ignore the partner's own state.
 */
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import { formatPresenceText, isSupportContact } from '#people/presence.ts';
import { StaffBadge } from '#people/StaffBadge.tsx';
import type { ChatPartner } from '#rules/records/social.ts';
import { IconButton3D } from '#ui/buttons/IconButton3D.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import { backIconUrl } from '../pictures.ts';
import { ChatBar } from './ChatBar.tsx';

interface ChatHeaderProps {
  friend: ChatPartner | undefined;
  onBack: () => void;
}

/**
 * The order of the checks decides: support wins over the online flag, and offline wins over being
 * in a game. A partner with isOnline false and isInGame true gets the grey class, not the amber
 * one.
 */
function presenceClass({ isInGame, isOnline }: ChatPartner, isSupport: boolean): string {
  if (isSupport) return 'text-cyan-200';
  if (!isOnline) return 'text-slate-200/80';
  return isInGame ? 'text-amber-300' : 'text-cyan-200';
}

export function ChatHeader({ friend, onBack }: ChatHeaderProps) {
  const isSupport = isSupportContact(friend);
  return (
    <ChatBar
      as="header"
      className="border-b-2 border-[#0e4a8a] pt-[env(safe-area-inset-top,0px)] shadow-[0_4px_14px_rgb(16_41_77/0.35)]"
    >
      <div className="flex h-[72px] items-center gap-2.5 px-3">
        <IconButton3D icon={backIconUrl} iconAlt="بازگشت" size={44} color="blue" onClick={onBack} />
        {friend && <UserAvatar avatarUrl={friend.avatarUrl} userId={friend.id} alt={displayNameOf(friend)} />}
        <div className="min-w-0 flex-1">
          <div className="flex items-center gap-1.5">
            <PresetText as="h1" preset="outlinedWhite" dir="auto" className="truncate text-xl leading-7">
              {friend ? displayNameOf(friend) : 'گفتگو'}
            </PresetText>
            {friend && <StaffBadge user={friend} />}
          </div>
          {friend && (
            <p className={`truncate text-xs font-bold ${presenceClass(friend, isSupport)}`}>
              {isSupport ? 'آنلاین' : formatPresenceText(friend.lastSeenAt, friend.isOnline, friend.isInGame)}
            </p>
          )}
        </div>
      </div>
    </ChatBar>
  );
}
