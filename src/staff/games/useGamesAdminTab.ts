/*
 * Loads the games and saves changes to them, for the rows and the settings dialog alike. Both ways
 * of saving meet in applyGamePatch, which marks the game, sends the patch and merges the answer
 * into the held list. Names typed in rows are kept apart from the records until they are saved.
 */
import { useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getAdminGames, patchAdminGame } from '#core/rest/staff/adminContent.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { AdminGamePatch, AdminGameRecord } from '#rules/records/staffContent.ts';
import { useStaffData } from '../lists/useStaffData.ts';

export function useGamesAdminTab() {
  /** Typed names by game; only of games whose field was changed. */
  const [names, setNames] = useState<Partial<Record<string, string>>>({});
  const [savingId, setSavingId] = useState<string | null>(null);
  // Shown ahead of a load error, and kept until the next save starts.
  const [saveError, setSaveError] = useState<string | null>(null);
  const { data, setData, isLoading, error } = useStaffData({
    queryKey: ['admin-games'],
    load: getAdminGames,
    fallbackError: 'بارگذاری لیست بازی‌ها ناموفق بود',
  });

  /** Tells whether the game was saved. */
  const applyGamePatch = async (gameId: string, patch: AdminGamePatch): Promise<boolean> => {
    setSavingId(gameId);
    setSaveError(null);
    try {
      const answer = await patchAdminGame(readSessionToken(), gameId, patch);
      setData((held) => held?.map((game) => (game.id === gameId ? { ...game, ...answer } : game)));
      // The typed name is dropped once a name was saved, so the field shows the stored one. A
      // patch without a name leaves unsaved typing alone.
      if (patch.name !== undefined) setNames(({ [gameId]: _, ...others }) => others);
      showToast('تنظیمات بازی ذخیره شد', 'success');
      return true;
    } catch (failure) {
      const text = messageOf(failure, 'ذخیره تنظیمات بازی ناموفق بود');
      setSaveError(text);
      showToast(text);
      return false;
    } finally {
      // Runs after both returns, so the row is unlocked on failure too.
      setSavingId(null);
    }
  };

  // Uses ?? because an emptied field is a typed value; with || the old name would jump back while
  // typing.
  const typedName = (game: AdminGameRecord) => names[game.id] ?? game.name;
  return {
    games: data ?? [],
    isLoading,
    error: saveError ?? error,
    savingId,
    typedName,
    typeName: (gameId: string, name: string) => setNames((held) => ({ ...held, [gameId]: name })),
    applyGamePatch,
    /** An empty or unchanged name is left alone. */
    renameGame: (game: AdminGameRecord) => {
      const name = typedName(game).trim();
      if (name && name !== game.name) void applyGamePatch(game.id, { name });
    },
  };
}

export type GamesAdminTabState = ReturnType<typeof useGamesAdminTab>;
