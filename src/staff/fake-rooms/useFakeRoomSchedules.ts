import { useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getGames } from '#core/rest/games.ts';
import {
  deleteAdminFakeRoomSchedule,
  getAdminFakeRoomSchedules,
  getAdminFakeRoomTreasury,
  patchAdminFakeRoomSchedule,
  postAdminFakeRoomSchedules,
} from '#core/rest/staff/adminContent.ts';
import { isTool } from '#rules/catalogue.ts';
import type { GameListItem } from '#rules/records/progression.ts';
import type { BotTreasury, FakeRoomSchedule } from '#rules/records/staffContent.ts';
import { useLoad } from '../lists/useLoad.ts';
import { newScheduleDraft, scheduleBodyOf, scheduleToDraft } from './scheduleDraft.ts';

const inOrder = (schedules: readonly FakeRoomSchedule[]) =>
  [...schedules].sort((a, b) => Number(a.startTime > b.startTime) - Number(a.startTime < b.startTime));

const loadAll = async (token: string) => {
  const [games, vipGames, schedules, treasury] = await Promise.all([
    getGames(token, false),
    getGames(token, true),
    getAdminFakeRoomSchedules(token),
    getAdminFakeRoomTreasury(token),
  ]);
  const active = [...games, ...vipGames].filter(({ slug, status }) => status === 'active' && !isTool(slug));
  return { games: new Map(active.map((game) => [game.id, game])), schedules, treasury };
};

/** The windows in which bots keep rooms open, and the dialog that changes them. */
export function useFakeRoomSchedules(token: string) {
  const [isLoading, setLoading] = useState(true);
  const [error, setError] = useState<string | null>(null);
  const [games, setGames] = useState<ReadonlyMap<string, GameListItem>>(new Map());
  const [schedules, setSchedules] = useState<readonly FakeRoomSchedule[]>([]);
  const [treasury, setTreasury] = useState<BotTreasury | null>(null);
  const [draft, setDraft] = useState(newScheduleDraft);
  const [isOpen, setOpen] = useState(false);
  const [editedId, setEditedId] = useState<string | null>(null);
  const [running, setRunning] = useState<'save' | 'delete' | null>(null);

  useLoad(token, async (isCurrent) => {
    setLoading(true);
    setError(null);
    try {
      const loaded = await loadAll(token);
      if (!isCurrent()) return;
      setGames(loaded.games);
      setSchedules(loaded.schedules);
      setTreasury(loaded.treasury);
      setDraft((held) => (held.gameId ? held : newScheduleDraft(loaded.games.keys().next().value)));
    } catch (failure) {
      if (!isCurrent()) return;
      setError(messageOf(failure, 'بارگذاری تنظیمات ناموفق بود'));
    }
    setLoading(false);
  });

  const close = () => {
    setOpen(false);
    setEditedId(null);
  };
  const finish = (text: string) => {
    setDraft(newScheduleDraft(draft.gameId));
    close();
    showToast(text, 'success');
  };

  const saveFakeRoomSchedule = async () => {
    if (running) return;
    if (!draft.gameId) return showToast('بازی را انتخاب کنید');
    setRunning('save');
    try {
      const body = scheduleBodyOf(draft);
      if (editedId) {
        const saved = await patchAdminFakeRoomSchedule(token, editedId, body);
        setSchedules((held) =>
          inOrder(held.map((schedule) => (schedule.id === saved.id ? saved : schedule))),
        );
      } else {
        const added = await postAdminFakeRoomSchedules(token, body);
        setSchedules((held) => inOrder([...held, added]));
      }
      finish(editedId ? 'بازه زمانی ویرایش شد' : 'بازه زمانی اضافه شد');
    } catch (failure) {
      showFailure(failure, 'ذخیره بازه ناموفق بود');
    }
    setRunning(null);
  };

  const deleteFakeRoomSchedule = async () => {
    const question =
      'با حذف این بازه، اتاق‌های فیک فعال آن هم حذف می‌شوند و به بات‌ها XP بازنده داده می‌شود. ادامه؟';
    if (running || !editedId || !confirm(question)) return;
    setRunning('delete');
    try {
      await deleteAdminFakeRoomSchedule(token, editedId);
      setSchedules((held) => held.filter(({ id }) => id !== editedId));
      finish('بازه حذف شد');
      // Without an answer the last known numbers stay.
      getAdminFakeRoomTreasury(token)
        .then(setTreasury)
        .catch(() => {});
    } catch (failure) {
      showFailure(failure, 'حذف ناموفق بود');
    }
    setRunning(null);
  };

  return {
    isLoading,
    error,
    games,
    schedules,
    treasury,
    draft,
    change: (change: Partial<typeof draft>) => setDraft((held) => ({ ...held, ...change })),
    isOpen,
    isEditing: editedId !== null,
    running,
    add: () => {
      setDraft(newScheduleDraft(draft.gameId || games.keys().next().value));
      setEditedId(null);
      setOpen(true);
    },
    edit: (schedule: FakeRoomSchedule) => {
      setDraft(scheduleToDraft(schedule));
      setEditedId(schedule.id);
      setOpen(true);
    },
    close,
    saveFakeRoomSchedule,
    deleteFakeRoomSchedule,
  };
}

export type FakeRoomSchedulesState = ReturnType<typeof useFakeRoomSchedules>;
