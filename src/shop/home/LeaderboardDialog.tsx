import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { getGamesLeaderboard } from '#core/rest/games.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import type { LeaderboardEntry, Leaderboards } from '#rules/records/progression.ts';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogFailure } from '#ui/dialogs/DialogFailure.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { formatNumber } from '#ui/text/format.ts';
import { DialogNote } from './DialogNote.tsx';
import { Podium } from './Podium.tsx';

const tabs: { list: keyof Leaderboards; label: string }[] = [
  { list: 'global', label: 'جهانی' },
  { list: 'monthly', label: 'این ماه' },
  { list: 'friends', label: 'دوستان' },
];

export function LeaderboardDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  const isSignedIn = useIsSignedIn();
  const [list, setList] = useState<keyof Leaderboards>('global');
  const { data, error, isPending, refetch } = useQuery({
    queryKey: ['leaderboard'],
    queryFn: () => getGamesLeaderboard(readSessionToken()),
    enabled: open && isSignedIn,
  });
  const entries = data?.[list] ?? [];

  return (
    <AppDialog open={open} onClose={onClose} avatarType={2} title="جدول امتیازات">
      <div role="tablist" className="mb-3 grid grid-cols-3 border-b-2 border-ink/10">
        {tabs.map((tab) => (
          <button
            key={tab.list}
            type="button"
            role="tab"
            aria-selected={tab.list === list}
            className={joinClasses(
              '-mb-0.5 min-h-11 border-b-4 font-display text-lg',
              tab.list === list ? 'border-[#2b86e8] text-[#1a5f9e]' : 'border-transparent text-ink/70',
            )}
            onClick={() => {
              playClickSound();
              setList(tab.list);
            }}
          >
            {tab.label}
          </button>
        ))}
      </div>
      {isPending && <DialogNote text="در حال بارگذاری..." />}
      {error && (
        <DialogFailure text="دریافت جدول امتیازات ناموفق بود." error={error} onRetry={() => refetch()} />
      )}
      {data && entries.length === 0 && <DialogNote text="موردی یافت نشد" />}
      {entries.length > 0 && <Podium entries={entries.slice(0, 3)} />}
      <ol className="mt-3 flex flex-col gap-1.5">
        {entries.slice(3).map((entry, index) => (
          <Row key={entry.userUuid} entry={entry} place={index + 4} />
        ))}
      </ol>
    </AppDialog>
  );
}

function Row({ entry, place }: { entry: LeaderboardEntry; place: number }) {
  const name = displayNameOf(entry);
  return (
    <li className="flex items-center gap-2 rounded-xl bg-white/70 py-1 ps-2.5 pe-3">
      <span className="w-7 shrink-0 text-center font-display text-lg text-ink/70">{place}</span>
      <UserAvatar avatarUrl={entry.avatarUrl} userId={entry.userUuid} alt={name} />
      <span dir="auto" className="min-w-0 flex-1 truncate text-right font-extrabold">
        {name}
      </span>
      <span className="font-extrabold text-[#1a5f9e]">{formatNumber(entry.totalScore)}</span>
    </li>
  );
}
