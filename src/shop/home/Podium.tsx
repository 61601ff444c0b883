/*
 * Draws the three best leaderboard entries as steps of different heights. Podium picks the entry
 * for each place and sets the column order, and PodiumEntry draws one entry with the look that
 * podiumStyles holds for its place.
 */
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import type { LeaderboardEntry } from '#rules/records/progression.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { formatNumber } from '#ui/text/format.ts';
import { PresetText } from '#ui/text/PresetText.tsx';
import './podium.css';

/**
 * The keys are the places themselves and define the Place type, so a lookup by place cannot miss.
 * The const assertion keeps the avatar sizes as literal types.
 */
const podiumStyles = {
  1: { block: 'is-gold h-30', medal: 'bg-[#f5b820]', avatar: 'lg' },
  2: { block: 'is-silver h-25', medal: 'bg-[#9fb0c4]', avatar: 'md' },
  3: { block: 'is-bronze h-21', medal: 'bg-[#c8824f]', avatar: 'md' },
} as const;

type Place = keyof typeof podiumStyles;

/** The first three places, the winner in the middle. */
export function Podium({ entries }: { entries: LeaderboardEntry[] }) {
  // Columns from left to right; the list is fixed to ltr, so second place stays on the left even
  // on a right-to-left page.
  const places: Place[] = [2, 1, 3];
  return (
    <ol dir="ltr" className="grid grid-cols-3 items-end gap-1.5">
      {places.map((place) => {
        // Expects entries sorted best first: place 2 reads index 1. With only two entries, place 3
        // finds undefined and its list item stays empty, which keeps the winner in the middle
        // column.
        const entry = entries[place - 1];
        return <li key={place}>{entry && <PodiumEntry entry={entry} place={place} />}</li>;
      })}
    </ol>
  );
}

function PodiumEntry({ entry, place }: { entry: LeaderboardEntry; place: Place }) {
  const look = podiumStyles[place];
  const name = displayNameOf(entry);
  return (
    <div className="flex flex-col items-center">
      <div className="relative mb-2">
        <UserAvatar avatarUrl={entry.avatarUrl} userId={entry.userUuid} alt={name} size={look.avatar} />
        <PresetText
          preset="levelBadge"
          className={joinClasses(
            'absolute -bottom-2 left-1/2 z-10 grid size-6 -translate-x-1/2 place-items-center rounded-full border-2 border-white',
            look.medal,
          )}
        >
          {place}
        </PresetText>
      </div>
      <div className={joinClasses('podium-block', look.block)}>
        <span
          dir="auto"
          className="line-clamp-2 max-w-full text-center text-sm leading-4.5 font-extrabold text-balance wrap-anywhere"
        >
          {name}
        </span>
        <span className="font-display text-lg leading-5.5">{formatNumber(entry.totalScore)}</span>
      </div>
    </div>
  );
}
