/*
 * Shows the player's recent game results and refreshes them while the dialog is open. Two sources
 * are joined here: the results come from a query of their own, and useAllGames supplies the game
 * records, matched by id, for cover and level badge. DialogList gets the count, error and retry of
 * the results alone, so a row can appear before its game is known. Each row is drawn by ResultRow
 * with the wording and colours of resultTexts.
 */
import { useQuery } from '@tanstack/react-query';
import { getGamesResultsRecent } from '#core/rest/games.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import { useAppPaused } from '#core/useAppPaused.ts';
import { gameCoverForGame } from '#cosmetics/gameCovers.ts';
import { LevelBadge } from '#people/LevelBadge.tsx';
import type { GameListItem, GameResultRecord } from '#rules/records/progression.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { formatFaDateTime } from '#ui/text/dates.ts';
import { useAllGames } from '../useAllGames.ts';
import { DialogList } from './DialogList.tsx';
import { formatSignedScore, outcomeLabel, scoreColorClass } from './resultTexts.ts';

const refreshMs = 15_000;

const texts = {
  signedOut: 'برای دیدن نتایج اخیر باید وارد حساب شوی.',
  loading: 'در حال بارگذاری نتایج اخیر...',
  failed: 'دریافت نتایج اخیر ناموفق بود.',
  emptyTitle: 'هنوز نتیجه‌ای ثبت نشده',
  emptyText: 'بعد از تمام شدن هر بازی، نتیجه آن اینجا اضافه می‌شود.',
};

export function RecentResultsDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  const isSignedIn = useIsSignedIn();
  const isPaused = useAppPaused();
  // One flag drives both the results query and useAllGames, so closing the dialog, signing out or
  // pausing the app switches them together.
  const enabled = open && isSignedIn && !isPaused;
  // Polling goes on every 15 seconds even when the window is in the background; only the enabled
  // flag stops it.
  const { data, error, refetch } = useQuery({
    queryKey: ['recent-game-results'],
    queryFn: () => getGamesResultsRecent(readSessionToken()),
    enabled,
    refetchInterval: refreshMs,
    refetchIntervalInBackground: true,
  });
  const games = useAllGames(enabled);

  return (
    <AppDialog open={open} onClose={onClose} avatarType={2} title="تاریخچه بازی‌ها">
      <DialogList
        texts={texts}
        isSignedIn={isSignedIn}
        count={data?.length}
        error={error}
        onRetry={() => refetch()}
      >
        {data?.map((result) => (
          <ResultRow
            key={result.id}
            result={result}
            game={games.data?.find(({ id }) => id === result.gameId)}
          />
        ))}
      </DialogList>
    </AppDialog>
  );
}

/**
 * The game is undefined until the games have loaded, or when the list has no game with that id.
 * The cover is then chosen by the name stored in the result, and the badge falls back to a score
 * of 0. A result without a creation time simply has no time line.
 */
function ResultRow({ result, game }: { result: GameResultRecord; game: GameListItem | undefined }) {
  return (
    <li className="flex items-center gap-3 rounded-2xl bg-white/70 p-2 pe-3">
      <span className="relative shrink-0">
        <span className="cover-tile block w-14">
          <AssetImage
            src={gameCoverForGame(game ?? { name: result.gameName })}
            draggable={false}
            className="size-full object-cover"
          />
        </span>
        <LevelBadge score={game?.score ?? 0} className="absolute! -bottom-1.5 -left-1.5" />
      </span>
      <span className="min-w-0 flex-1">
        <span dir="auto" className="block truncate text-right font-extrabold">
          {result.gameName}
        </span>
        {result.createdAt && (
          <time dateTime={result.createdAt} className="block text-xs font-medium text-ink/70">
            {formatFaDateTime(result.createdAt)}
          </time>
        )}
      </span>
      <span className="shrink-0 text-center">
        <span
          dir="ltr"
          className={joinClasses('block font-display text-xl leading-6', scoreColorClass(result.score))}
        >
          {formatSignedScore(result.score)}
        </span>
        <span className="block text-xs font-bold">{outcomeLabel(result.outcome)}</span>
      </span>
    </li>
  );
}
