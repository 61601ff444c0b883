import { useEffectEvent, useLayoutEffect, useMemo, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { showToast } from '#core/messages/toastStore.ts';
import {
  deleteAdminBot,
  getAdminBotSettings,
  getAdminBots,
  postAdminBots,
} from '#core/rest/staff/adminBots.ts';
import { getLocationsProvinces } from '#core/rest/users.ts';
import { useBotSignIn } from '#people/profile/useBotSignIn.ts';
import { botDefaults } from '#rules/administrativeDefaults.ts';
import type { LocationRecord } from '#rules/records/account.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { BotRecord } from '#rules/records/staffPeople.ts';
import { useStoredFilter } from '../lists/storedFilter.ts';
import { useEditedUser } from '../users/useEditedUser.ts';
import { botListFiltersKey, defaultBotListFilter, filterAndSortBots } from './botListFilter.ts';
import { botEditDraftOf } from './edit/botEditDraft.ts';

/** State of the bots tab. The list is loaded each time it comes on screen. */
export function useBotsTab(token: string, isCurrent: boolean) {
  const [subtab, setSubtab] = useState<'list' | 'fake-rooms'>('list');
  const isActive = isCurrent && subtab === 'list';
  const [rows, setRows] = useState<BotRecord[]>([]);
  const [isLoading, setLoading] = useState(isActive);
  const [error, setError] = useState<string | null>(null);
  const [provinces, setProvinces] = useState<readonly LocationRecord[]>([]);
  const [settings, setSettings] = useState(botDefaults);
  const [filter, setFilter] = useStoredFilter(botListFiltersKey, defaultBotListFilter);
  const shown = useMemo(() => filterAndSortBots(rows, filter), [rows, filter]);
  const [deletingId, setDeletingId] = useState<string | null>(null);
  const [isCreating, setCreating] = useState(false);
  const edit = useEditedUser(rows, botEditDraftOf);

  const loadBots = useEffectEvent(async (isOpen: () => boolean) => {
    setLoading(true);
    setError(null);
    try {
      const [bots, places] = await Promise.all([getAdminBots(token), getLocationsProvinces()]);
      if (!isOpen()) return;
      setRows(bots);
      setProvinces(places);
    } catch (failure) {
      if (!isOpen()) return;
      setError(messageOf(failure, 'Failed to load bots'));
      setRows([]);
    }
    setLoading(false);
    // Without an answer the last known settings stay.
    const current = await getAdminBotSettings(token).catch(() => null);
    if (current && isOpen()) setSettings(current);
  });
  // Before the browser paints, or the list would be reported empty for a moment.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another session loads anew.
  useLayoutEffect(() => {
    if (!isActive) return;
    let isOpen = true;
    void loadBots(() => isOpen);
    return () => {
      isOpen = false;
    };
  }, [isActive, token]);

  /** Shows a failure above the list, and in a toast, because a dialog may cover the list. */
  const fail = (failure: unknown, fallback: string) => {
    const message = messageOf(failure, fallback);
    setError(message);
    showToast(message);
  };
  const botSignIn = useBotSignIn({ onError: (failure, fallback) => setError(messageOf(failure, fallback)) });

  const createBot = async () => {
    setCreating(true);
    setError(null);
    try {
      const bot = await postAdminBots(token);
      setRows((held) => [bot, ...held]);
    } catch (failure) {
      setError(messageOf(failure, 'ساخت ربات ناموفق بود'));
    }
    setCreating(false);
  };

  const deleteBot = async (botId: UserId) => {
    if (!confirm('آیا از حذف این ربات مطمئن هستید؟')) return;
    setDeletingId(botId);
    setError(null);
    try {
      await deleteAdminBot(botId, token);
      setRows((held) => held.filter(({ id }) => id !== botId));
      edit.close(botId);
    } catch (failure) {
      setError(messageOf(failure, 'حذف ربات ناموفق بود'));
    }
    setDeletingId(null);
  };

  return {
    subtab,
    setSubtab,
    rows,
    shown,
    isLoading,
    error,
    setError,
    fail,
    provinces,
    settings,
    setSettings,
    filter,
    setFilter,
    isCreating,
    createBot,
    deletingId,
    deleteBot,
    switchingId: botSignIn.pendingId,
    switchToBotAccount: (botId: UserId) => {
      setError(null);
      botSignIn.signInAs(botId);
    },
    edit,
    changeRow: (botId: UserId, change: (row: BotRecord) => BotRecord) =>
      setRows((held) => held.map((row) => (row.id === botId ? change(row) : row))),
  };
}

export type BotsTabState = ReturnType<typeof useBotsTab>;
