/*
 * Shows one invited player as a list row, with a picture or initials, the displayed name and the
 * user id.
 */
import { getAvatarPreviewUrl } from '#core/hostMedia.ts';
import { displayNameOf, initialsOf } from '#people/names.ts';
import type { ReferralSummary } from '#rules/records/shop.ts';
import { HostMediaImage } from '#ui/pictures/HostMediaImage.tsx';

export function InviteeCard({ invitee }: { invitee: ReferralSummary['invitees'][number] }) {
  // Without a usable picture address the initials are drawn instead, taken from the user id and
  // not from the displayed name. The id itself is set left to right, because the surrounding text
  // is Persian.
  const picture = getAvatarPreviewUrl(invitee.avatarUrl);
  return (
    <li className="flex h-15 items-center gap-2.5 rounded-2xl bg-white/70 ps-2 pe-3 shadow-[inset_0_-2px_0_rgb(160_110_40/14%)]">
      <span className="grid size-11 shrink-0 place-items-center overflow-hidden rounded-xl bg-deep font-extrabold text-white">
        {picture ? (
          <HostMediaImage src={picture} className="size-full object-cover" />
        ) : (
          initialsOf(invitee.userId)
        )}
      </span>
      <span className="min-w-0 flex-1">
        <span dir="auto" className="block truncate text-right font-extrabold">
          {displayNameOf(invitee)}
        </span>
        <span dir="ltr" className="block truncate text-end text-sm font-medium text-ink/70">
          {invitee.userId}
        </span>
      </span>
    </li>
  );
}
