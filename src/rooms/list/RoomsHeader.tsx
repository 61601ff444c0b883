/*
 * Shows a game's cover and name above its rooms, with the player's progress and the totals. It
 * works from its props alone, and missing values have placeholders, so it can be drawn before the
 * games and rooms arrive. One `score` feeds the badge, the level, the bar and the total, which
 * keeps them in agreement.
 */
import { gameCoverUrl } from '#cosmetics/gameCovers.ts';
import { mediaUrl } from '#media/mediaUrl.ts';
import { LevelBadge } from '#people/LevelBadge.tsx';
import { getXpLevelInfo } from '#rules/experience.ts';
import type { GameListItem } from '#rules/records/progression.ts';
import type { GameCapacity } from '#rules/records/room.ts';
import { GlossProgressBar } from '#ui/panels/GlossProgressBar.tsx';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import { CapacityMeter } from './CapacityMeter.tsx';

const roomsHeaderImageUrl = mediaUrl('src/assets/rooms/header.webp');

interface RoomsHeaderProps {
  /** Undefined until the games have loaded, and for an unknown one. */
  game: GameListItem | undefined;
  /**
   * Needed because an undefined `game` has two meanings: the total shows dots while loading, but 0
   * for an unknown game.
   */
  isGameLoading: boolean;
  /** Undefined while the rooms are loading. */
  roomCount: number | undefined;
  /**
   * Null leaves the meter out.
   */
  capacity: GameCapacity | null;
}

/** The player's level in the game, and the number of rooms and players. */
export function RoomsHeader({ game, isGameLoading, roomCount, capacity }: RoomsHeaderProps) {
  // Without a game the level is worked out from 0 points.
  const score = game?.score ?? 0;
  // The bar shows the first of the two XP values as a percentage of the second: 30 of 120 gives
  // 25. The level is padded to two digits, so 7 becomes `07` and 12 stays as it is.
  const { level, currentLevelXp, currentLevelCapacity, progressText } = getXpLevelInfo(score);
  // The picture is absolute and comes first, and the content is `relative`, so the content is
  // painted over it. `??` replaces only a missing `roomCount`, so a game without rooms shows 0 and
  // not dots.
  return (
    <header className="relative overflow-hidden border-b-2 border-white/30 bg-night text-white">
      <AssetImage
        src={roomsHeaderImageUrl}
        draggable={false}
        className="absolute inset-0 size-full object-cover"
      />
      <div className="relative mx-auto flex max-w-[34rem] items-center gap-3.5 px-4 py-3">
        <span className="relative shrink-0">
          <span className="cover-tile block w-24">
            <AssetImage
              src={gameCoverUrl(game?.slug)}
              alt={game?.name ?? 'Game'}
              draggable={false}
              className="size-full object-cover"
            />
          </span>
          <LevelBadge score={score} size="lg" className="absolute! -bottom-2.5 -left-2.5" />
        </span>
        <div className="min-w-0 flex-1">
          <div className="flex items-center justify-between gap-2">
            <PresetText
              as="h1"
              preset="outlinedWhite"
              dir="auto"
              className="truncate px-0.5 text-2xl leading-8"
            >
              {game?.name ?? 'لیست روم‌ها'}
            </PresetText>
            <PresetText preset="outlinedWhite" dir="ltr" className="shrink-0 text-base">
              LEVEL {String(level).padStart(2, '0')}
            </PresetText>
          </div>
          <GlossProgressBar
            size="sm"
            value={(currentLevelXp / currentLevelCapacity) * 100}
            label={progressText}
            className="px-0!"
            labelClassName="text-xs!"
          />
          {capacity && <CapacityMeter capacity={capacity} />}
          <p className="mt-1 flex justify-between gap-2 text-sm font-bold">
            <span>امتیاز کل : {isGameLoading ? '...' : score}</span>
            <span>تعداد اتاق‌ها: {roomCount ?? '...'}</span>
          </p>
        </div>
      </div>
    </header>
  );
}
