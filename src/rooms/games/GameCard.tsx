/*
 * Draws one game as a layered card with a corner label, a player badge and its name. The status
 * decides the form: an active game is a button that calls `onPress`, while the others become a
 * plain `div` with darker pictures, so a tap on them does nothing. Tools use the same card, but
 * their badge shows 1 and they have no room count.
 */
import { gameCoverUrl } from '#cosmetics/gameCovers.ts';
import { mediaUrl } from '#media/mediaUrl.ts';
import { isTool } from '#rules/catalogue.ts';
import type { GameListItem } from '#rules/records/progression.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import { GameCardArtwork } from './GameCardArtwork.tsx';

const backImage = mediaUrl('src/assets/rooms/card-back.webp');
const frontImage = mediaUrl('src/assets/rooms/card-frame.webp');
const playersBadgeUrl = mediaUrl('src/assets/rooms/players-badge.png');

/**
 * `Partial` makes a lookup possibly undefined, so an unlisted status needs the fallback in
 * `cornerLabel`.
 */
const gameListStatusLabels: Partial<Record<string, string>> = {
  inactive: 'غیر فعال',
  coming_soon: 'به زودی',
};

/**
 * Status comes before the tool check, so an inactive tool still gets a label and only an active
 * one gets null. An active game with a `roomsCount` of 3 gives `3 روم`.
 */
function cornerLabel(game: GameListItem): string | null {
  if (game.status !== 'active') return gameListStatusLabels[game.status] ?? 'غیر فعال';
  return isTool(game.slug) ? null : `${game.roomsCount} روم`;
}

interface GameCardProps {
  game: GameListItem;
  onPress: () => void;
}

export function GameCard({ game, onPress }: GameCardProps) {
  const isActive = game.status === 'active';
  // A coming game is both dimmed and grey; other inactive games are only dimmed.
  const isComingSoon = game.status === 'coming_soon';
  const label = cornerLabel(game);
  const content = (
    <>
      <GameCardArtwork
        backImage={backImage}
        middleImage={gameCoverUrl(game.slug)}
        frontImage={frontImage}
        alt={game.name}
        dimmed={!isActive}
        grayscale={isComingSoon}
      />
      {label && (
        <span className="absolute top-2.5 left-2.5 rounded-full bg-night/75 px-2.5 py-0.5 text-xs font-extrabold text-white">
          {label}
        </span>
      )}
      <span
        className={joinClasses(
          'absolute -top-1.5 -right-1.5 grid w-16 place-items-center',
          !isActive && 'brightness-35',
          isComingSoon && 'grayscale',
        )}
      >
        <AssetImage src={playersBadgeUrl} draggable={false} className="w-full" />
        <PresetText preset="outlinedWhite" dir="ltr" className="absolute -mt-0.5 text-base leading-none">
          {isTool(game.slug) ? 1 : `${game.minPlayers}-${game.maxPlayers}`}
        </PresetText>
      </span>
      <span className="game-card-foot">
        {game.superVip && (
          <span className="rounded-full bg-[#7c3aed] px-2 text-[10px] leading-4 font-extrabold text-white">
            Super VIP
          </span>
        )}
        <PresetText preset="outlinedWhite" dir="auto" className="max-w-full truncate px-1 text-lg leading-7">
          {game.name}
        </PresetText>
      </span>
    </>
  );
  // The content is the same in both forms, but without a button the card takes no keyboard focus.
  if (!isActive) return <div className="game-card">{content}</div>;
  return (
    <button type="button" className="game-card press" onPointerDown={sinkWhilePressed} onClick={onPress}>
      {content}
    </button>
  );
}
