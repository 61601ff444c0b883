import { gameCoverUrl } from '#cosmetics/gameCovers.ts';
import { LevelBadge } from '#people/LevelBadge.tsx';
import { getXpLevelInfo } from '#rules/experience.ts';
import type { GameListItem } from '#rules/records/progression.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogFailure } from '#ui/dialogs/DialogFailure.tsx';
import { GlossProgressBar } from '#ui/panels/GlossProgressBar.tsx';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { useAllGames } from '../useAllGames.ts';
import { DialogNote } from './DialogNote.tsx';

export function GameStatsDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { data, error, isPending, refetch } = useAllGames(open);
  const games = [...(data ?? [])].sort((a, b) => (b.score ?? 0) - (a.score ?? 0));

  return (
    <AppDialog open={open} onClose={onClose} avatarType={4} title="آمار بازی‌ها">
      {isPending && <DialogNote text="در حال بارگذاری..." />}
      {error && (
        <DialogFailure text="دریافت آمار بازی‌ها ناموفق بود." error={error} onRetry={() => refetch()} />
      )}
      {data?.length === 0 && <DialogNote text="بازی یافت نشد" />}
      <ul className="flex flex-col gap-2">
        {games.map((game) => (
          <GameStatsRow key={game.id} game={game} />
        ))}
      </ul>
    </AppDialog>
  );
}

function GameStatsRow({ game }: { game: GameListItem }) {
  const score = game.score ?? 0;
  const { level, currentLevelXp, currentLevelCapacity, progressText } = getXpLevelInfo(score);
  return (
    <li className="flex items-center gap-3 rounded-2xl bg-white/70 p-2 pe-3">
      <span className="relative shrink-0">
        <span className="cover-tile block w-16">
          <AssetImage src={gameCoverUrl(game.slug)} draggable={false} className="size-full object-cover" />
        </span>
        <LevelBadge score={score} className="absolute! -bottom-1.5 -left-1.5" />
      </span>
      <span className="min-w-0 flex-1">
        <span className="flex items-baseline justify-between gap-2">
          <span dir="auto" className="truncate font-extrabold">
            {game.name}
          </span>
          <span dir="ltr" className="shrink-0 font-display text-[#1a5f9e]">
            LEVEL {String(level).padStart(2, '0')}
          </span>
        </span>
        <GlossProgressBar
          size="sm"
          value={(currentLevelXp / currentLevelCapacity) * 100}
          visualMin={5}
          label={progressText}
          className="px-0!"
          labelClassName="text-xs!"
        />
        <span className="block text-xs font-bold text-ink/70">امتیاز کل : {score}</span>
      </span>
    </li>
  );
}
