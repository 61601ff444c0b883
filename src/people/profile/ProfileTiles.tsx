/*
 * Draws two optional grids of four columns, one for games and one for owned items, each under its
 * own ribbon. A section without entries is left out together with its ribbon, so a new player's
 * profile has no empty headings. Both grids share `TileName` for the caption.
 */
import { gameCoverUrl } from '#cosmetics/gameCovers.ts';
import { ItemPicture } from '#cosmetics/ItemPicture.tsx';
import type { PublicProfile } from '#rules/records/account.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { LevelBadge } from '../LevelBadge.tsx';
import { SectionBanner } from './SectionBanner.tsx';

/** The games in which the player has points, and the items that the player owns. */
export function ProfileTiles({ profile }: { profile: PublicProfile }) {
  // Games without points are dropped before the length check below. Scores of 0, 40 and 0 give one
  // tile, and scores of 0 and 0 remove the whole section.
  const levels = profile.gameLevels.filter((game) => game.score > 0);
  return (
    <>
      {levels.length > 0 && (
        <section>
          <SectionBanner text="LEVELS" />
          <ul className="grid grid-cols-4 gap-x-2.5 gap-y-3">
            {levels.map((game) => (
              <li key={game.id} className="min-w-0">
                <div className="relative">
                  <div className="cover-tile">
                    <AssetImage
                      src={gameCoverUrl(game.slug)}
                      draggable={false}
                      className="size-full object-cover"
                    />
                  </div>
                  <LevelBadge score={game.score} className="absolute! -bottom-1.5 -left-1.5" />
                </div>
                <TileName name={game.name} />
              </li>
            ))}
          </ul>
        </section>
      )}
      {profile.inventory.length > 0 && (
        <section>
          <SectionBanner text="ITEMS" />
          <ul className="grid grid-cols-4 gap-x-2.5 gap-y-3">
            {profile.inventory.map((item) => (
              <li key={item.id} className="min-w-0">
                <div className="cover-tile">
                  <ItemPicture item={item} />
                </div>
                <TileName name={item.name} />
              </li>
            ))}
          </ul>
        </section>
      )}
    </>
  );
}

/**
 * Caption under a tile, cut after two lines so that a long name cannot stretch its grid row much.
 */
function TileName({ name }: { name: string }) {
  return <p className="mt-1.5 line-clamp-2 text-center text-[11px] leading-4 font-bold">{name}</p>;
}
