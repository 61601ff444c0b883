/*
 * Lists the games for staff and opens one settings dialog for whichever row asks for it. The hook
 * holds the data and the saving; only the id of the open game is kept here.
 */
import { useState } from 'react';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { GameRow } from './GameRow.tsx';
import { GameSettingsDialog } from './GameSettingsDialog.tsx';
import { useGamesAdminTab } from './useGamesAdminTab.ts';

export function GamesAdminTab() {
  const tab = useGamesAdminTab();
  // An id rather than a record, so the dialog is handed the current version from the list and is
  // closed when no game matches.
  const [openId, setOpenId] = useState<string | null>(null);
  const { error, games, isLoading } = tab;

  if (isLoading) return <ListNotice text="در حال بارگذاری بازی‌ها..." />;
  // An empty list after a failed load shows the error instead of claiming that no games exist.
  if (games.length === 0) {
    return error ? <ErrorNotice text={error} /> : <ListNotice text="هنوز بازی‌ای ثبت نشده است." />;
  }
  return (
    <>
      {error && <ErrorNotice text={error} />}
      <ul className="grid min-h-0 flex-1 auto-rows-min grid-cols-1 gap-1.5 overflow-y-auto overscroll-contain rounded-xl lg:grid-cols-2">
        {games.map((game) => (
          <GameRow key={game.id} game={game} tab={tab} onOpenSettings={() => setOpenId(game.id)} />
        ))}
      </ul>
      <GameSettingsDialog
        game={games.find(({ id }) => id === openId) ?? null}
        onSave={tab.applyGamePatch}
        onClose={() => setOpenId(null)}
      />
    </>
  );
}
