import { useMemo, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { showToast } from '#core/messages/toastStore.ts';
import {
  deleteAdminBot,
  getAdminBotSettings,
  getAdminBots,
  postAdminBots,
} from '#core/rest/staff/adminBots.ts';
import { getLocationsProvinces } from '#core/rest/users.ts';
import { readSessionToken } from '#core/session/store.ts';
import { useBotSignIn } from '#people/profile/useBotSignIn.ts';
import { botDefaults } from '#rules/administrativeDefaults.ts';
import type { LocationRecord } from '#rules/records/account.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { BotRecord } from '#rules/records/staffPeople.ts';
import { useStoredFilter } from '../lists/storedFilter.ts';
import { useStaffData } from '../lists/useStaffData.ts';
import { useEditedUser } from '../users/useEditedUser.ts';
import { botListFiltersKey, defaultBotListFilter, filterAndSortBots } from './botListFilter.ts';
import { botEditDraftOf } from './edit/botEditDraft.ts';

interface BotList {
  bots: BotRecord[];
  provinces: readonly LocationRecord[];
}

const nothing: BotList = { bots: [], provinces: [] };

/** State of the bots tab. The list is loaded each time it comes on screen. */
export function useBotsTab(isCurrent: boolean) {
  const [subtab, setSubtab] = useState<'list' | 'fake-rooms'>('list');
  const [settings, setSettings] = useState(botDefaults);
  const [actionError, setError] = useState<string | null>(null);
  const loadBots = async (token: string, signal: AbortSignal): Promise<BotList> => {
    setError(null);
    try {
      const [bots, provinces] = await Promise.all([getAdminBots(token), getLocationsProvinces()]);
      return { bots, provinces };
    } finally {
      // Without an answer the last known settings stay.
      getAdminBotSettings(token)
        .then((current) => signal.aborted || setSettings(current))
        .catch(() => {});
    }
  };
  const list = useStaffData({
    queryKey: ['admin-bots'],
    load: loadBots,
    fallbackError: 'Failed to load bots',
    isCurrent: isCurrent && subtab === 'list',
  });
  // After a failure nobody knows which of an earlier visit's bots are left.
  const { bots, provinces } = (list.error === null && list.data) || nothing;
  const changeBots = (change: (held: BotRecord[]) => BotRecord[]) =>
    list.setData((held = nothing) => ({ ...held, bots: change(held.bots) }));

  const [filter, setFilter] = useStoredFilter(botListFiltersKey, defaultBotListFilter);
  const shown = useMemo(() => filterAndSortBots(bots, filter), [bots, filter]);
  const [deletingId, setDeletingId] = useState<UserId | null>(null);
  const [isCreating, setCreating] = useState(false);
  const edit = useEditedUser(bots, botEditDraftOf);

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
      const bot = await postAdminBots(readSessionToken());
      changeBots((held) => [bot, ...held]);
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
      await deleteAdminBot(botId, readSessionToken());
      changeBots((held) => held.filter(({ id }) => id !== botId));
      edit.close(botId);
    } catch (failure) {
      setError(messageOf(failure, 'حذف ربات ناموفق بود'));
    }
    setDeletingId(null);
  };

  return {
    subtab,
    setSubtab,
    rows: bots,
    shown,
    isLoading: list.isLoading,
    error: actionError ?? list.error,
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
    edit: {
      ...edit,
      close: (botId: UserId) => {
        edit.close(botId);
        setError(null);
      },
    },
    changeRow: (botId: UserId, change: (row: BotRecord) => BotRecord) =>
      changeBots((held) => held.map((row) => (row.id === botId ? change(row) : row))),
  };
}

export type BotsTabState = ReturnType<typeof useBotsTab>;
