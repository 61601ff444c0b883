/*
 * Draws one bot as a fixed-height list row: avatar, a status line above the name, a friend request
 * badge and the actions. Missing record values are replaced by defaults before rendering, and the
 * row keeps no state. Menu entries and the switching flag come from the parent, which also passes
 * botRowHeight to the list so that layout and row agree on the size.
 */
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import { defaultBotScoreMultiplier } from '#rules/administrativeDefaults.ts';
import type { BotRecord } from '#rules/records/staffPeople.ts';
import type { DropdownMenuItem } from '#ui/dialogs/DropdownMenu.tsx';
import { RowMenu } from '../lists/RowMenu.tsx';
import { SwitchAccountButton } from './SwitchAccountButton.tsx';

/** In pixels. */
export const botRowHeight = 64;

/**
 * Consulted only when the bot has a room game name; a room without a status is shown as waiting.
 */
const roomStates = { in_game: 'در حال بازی', finished: 'تمام‌شده', waiting: 'منتظره' };

interface BotRowProps {
  bot: BotRecord;
  menu: readonly DropdownMenuItem[];
  isSwitching: boolean;
  onSwitch: () => void;
}

export function BotRow({ bot, menu, isSwitching, onSwitch }: BotRowProps) {
  // A missing count becomes 0, and the badge is drawn only above 0.
  const requests = bot.pendingReceivedFriendRequestCount ?? 0;
  // Only null or undefined falls back to the default, so a stored multiplier of 0 is kept. The
  // status line mentions the multiplier just when it differs from the default.
  const multiplier = bot.botScoreMultiplier ?? defaultBotScoreMultiplier;
  return (
    <article className="flex h-full items-center gap-2 ps-2">
      <UserAvatar size="sm" avatarUrl={bot.avatarUrl} userId={bot.id} alt={bot.userId} />
      <span className="min-w-0 flex-1">
        <span className="block truncate text-xs font-bold text-ink/70">
          {bot.roomGameName ? (
            <>
              <bdi>{bot.roomGameName}</bdi> · {roomStates[bot.roomStatus ?? 'waiting']}
            </>
          ) : (
            'آزاد'
          )}
          {' · '}
          {bot.xp || 0} امتیاز
          {multiplier !== defaultBotScoreMultiplier && (
            <>
              {' · ضریب '}
              <bdi dir="ltr">{multiplier}×</bdi>
            </>
          )}
        </span>
        <span className="block truncate text-[15px] font-bold">
          <bdi>{displayNameOf(bot)}</bdi>
        </span>
      </span>
      {requests > 0 && (
        <span
          role="img"
          title="تعداد درخواست دوستی دریافتی"
          aria-label={`${requests} درخواست دوستی دریافتی`}
          className="grid h-6 min-w-6 shrink-0 place-items-center rounded-full bg-deep px-1.5 text-xs font-bold text-white"
        >
          {requests}
        </span>
      )}
      <span className="flex shrink-0">
        <SwitchAccountButton label="سوئیچ به اکانت ربات" disabled={isSwitching} onClick={onSwitch} />
        <RowMenu label="منوی ربات" items={menu} />
      </span>
    </article>
  );
}
