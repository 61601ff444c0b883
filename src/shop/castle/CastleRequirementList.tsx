import { gameCoverUrl } from '#cosmetics/gameCovers.ts';
import { ItemPicture } from '#cosmetics/ItemPicture.tsx';
import type { CastleRequirements } from '#rules/records/progression.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { CastleThumbnail } from './CastleThumbnail.tsx';
import { RequirementRow } from './RequirementRow.tsx';

interface CastleRequirementListProps {
  currentLevel: number;
  requirements: CastleRequirements;
}

/** The current and the next castle, with requirements and rewards. */
export function CastleRequirementList({ currentLevel, requirements }: CastleRequirementListProps) {
  const { items, nextLevel, playerLevel, rewardItems = [] } = requirements;
  return (
    <>
      <div dir="ltr" className="flex items-center justify-center gap-5">
        <figure className="text-center">
          <CastleThumbnail level={currentLevel} />
          <figcaption dir="rtl" className="font-extrabold">
            سطح {currentLevel}
          </figcaption>
        </figure>
        <svg viewBox="0 0 48 32" className="w-11" aria-hidden="true">
          <path
            d="M4 12h20V3l20 13-20 13v-9H4z"
            fill="#2b86e8"
            stroke="#0e4a8a"
            strokeWidth="3"
            strokeLinejoin="round"
          />
        </svg>
        <figure className="text-center">
          <CastleThumbnail level={nextLevel} />
          <figcaption dir="rtl" className="font-extrabold text-[#2c8a1f]">
            سطح {nextLevel}
          </figcaption>
        </figure>
      </div>
      <h3 className="mt-3 mb-2 font-display text-xl">سطح‌های مورد نیاز</h3>
      <ul className="flex flex-col gap-1.5">
        {playerLevel && (
          <RequirementRow
            icon={<SpriteIcon name="level" size={40} />}
            name="سطح بازیکن"
            requirement={playerLevel}
          />
        )}
        {items.map((item) => (
          <RequirementRow
            key={item.gameId}
            icon={
              <AssetImage
                src={gameCoverUrl(item.slug)}
                draggable={false}
                className="size-full object-cover"
              />
            }
            name={item.gameName}
            requirement={item}
          />
        ))}
      </ul>
      {rewardItems.length > 0 && (
        <>
          <h3 className="mt-3 mb-2 font-display text-xl">جوایز سطح بعد</h3>
          <ul className="grid grid-cols-5 gap-2">
            {rewardItems.map((item) => (
              <li key={item.id} className="min-w-0 text-center">
                <span className="cover-tile block">
                  <ItemPicture item={item} />
                </span>
                <span className="mt-1 line-clamp-2 text-[11px] leading-4 font-bold">{item.name}</span>
              </li>
            ))}
          </ul>
        </>
      )}
    </>
  );
}
