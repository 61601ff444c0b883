import { Fragment, useState } from 'react';
import { castleImageForLevel, castleImageLevels } from '#cosmetics/castleImages.ts';
import type { CastleUpgrade } from '#rules/records/staffContent.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { RowMenu } from '../lists/RowMenu.tsx';
import { StaffChip } from '../lists/StaffChip.tsx';
import { CastleLevelDialog } from './CastleLevelDialog.tsx';
import { summarizeCastleLevel } from './castleDraft.ts';
import { useCastleLevels } from './useCastleLevels.ts';

export function CastleLevelsTab() {
  const { content, error, keepUpgrade } = useCastleLevels();
  const [editedLevel, setEditedLevel] = useState<number | null>(null);

  if (error) return <ErrorNotice text={error} />;
  if (!content) return <ListNotice text="در حال بارگذاری سطوح قلعه..." />;
  const upgradeOf = (level: number) => content.upgrades.find((upgrade) => upgrade.level === level) ?? null;
  return (
    <>
      <p className="px-1 text-xs leading-5 font-bold text-ink/70">
        سطوح قلعه از روی تکسچرهای پوشه <b className="text-ink">assets/castle</b> تعیین می‌شوند (مثلاً
        castle-1.png). فقط شرط‌ها و جوایز هر سطح را ویرایش کنید؛ افزودن یا حذف سطح از پنل ممکن نیست.
      </p>
      {castleImageLevels.length === 0 ? (
        <ListNotice text="هیچ تکسچر قلعه با شماره سطح در پوشه assets/castle پیدا نشد." />
      ) : (
        <ul className="flex min-h-0 flex-1 flex-col gap-1.5 overflow-y-auto overscroll-contain rounded-xl">
          {castleImageLevels.map((level) => (
            <CastleLevelRow
              key={level}
              level={level}
              upgrade={upgradeOf(level)}
              onEdit={() => setEditedLevel(level)}
            />
          ))}
        </ul>
      )}
      <CastleLevelDialog
        content={content}
        level={editedLevel}
        onSaved={keepUpgrade}
        onClose={() => setEditedLevel(null)}
      />
    </>
  );
}

interface CastleLevelRowProps {
  level: number;
  upgrade: CastleUpgrade | null;
  onEdit: () => void;
}

function CastleLevelRow({ level, upgrade, onEdit }: CastleLevelRowProps) {
  return (
    <li className="flex items-center gap-3 rounded-xl bg-white p-2">
      <AssetImage
        src={castleImageForLevel(level)}
        alt={`قلعه سطح ${level}`}
        draggable={false}
        className="size-16 shrink-0 object-contain"
      />
      <div className="min-w-0 flex-1">
        <h2 className="flex items-center gap-1.5 text-[15px] font-bold">
          سطح {level}
          {level === 1 && <StaffChip text="پایه" tone="grey" />}
        </h2>
        <p className="truncate text-xs leading-5 font-bold text-ink/70">
          {summarizeCastleLevel(upgrade)
            .split(' · ')
            .map((part, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two games may have the same name and level.
              <Fragment key={index}>
                {index > 0 && ' · '}
                {/* Names of games may be in either direction. What no longer fits is left out as a whole. */}
                <bdi className="inline-block">{part}</bdi>
              </Fragment>
            ))}
        </p>
      </div>
      <RowMenu label={`منوی سطح ${level}`} items={[{ label: 'ویرایش شرط‌ها', onClick: onEdit }]} />
    </li>
  );
}
