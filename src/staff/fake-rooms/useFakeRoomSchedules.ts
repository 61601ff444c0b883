/*
 * Holds the loaded games, windows and treasury together with the draft and status of one dialog.
 * After a save or a delete the held data is changed through setData, so the hook itself asks for
 * no second load of the list. The dialog opens through add or edit, which fill the draft first;
 * editedId then decides whether a save patches a window or posts a new one. One running flag
 * covers both requests.
 */
import { useState } from 'react';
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
import { readSessionToken } from '#core/session/store.ts';
import { isTool } from '#rules/catalogue.ts';
import type { GameListItem } from '#rules/records/progression.ts';
import type { BotTreasury, FakeRoomSchedule } from '#rules/records/staffContent.ts';
import { useStaffData } from '../lists/useStaffData.ts';
import { newScheduleDraft, scheduleBodyOf, scheduleToDraft } from './scheduleDraft.ts';

/**
 * Compares the times as text, which follows the clock as long as hours have two digits: "08:30"
 * against "10:00" gives 0 - 1 = -1 and comes first. Equal starts give 0 and keep their order. The
 * copy is needed because sort changes its array, and the held one is readonly.
 */
const inOrder = (schedules: readonly FakeRoomSchedule[]) =>
  [...schedules].sort((a, b) => Number(a.startTime > b.startTime) - Number(a.startTime < b.startTime));

interface FakeRooms {
  /** Active ones, by id. */
  games: ReadonlyMap<string, GameListItem>;
  schedules: readonly FakeRoomSchedule[];
  treasury: BotTreasury | null;
}

const nothing: FakeRooms = { games: new Map(), schedules: [], treasury: null };

/**
 * The four requests run side by side, and one failure rejects the whole load.
 */
const loadAll = async (token: string): Promise<FakeRooms> => {
  const [games, vipGames, schedules, treasury] = await Promise.all([
    getGames(token, false),
    getGames(token, true),
    getAdminFakeRoomSchedules(token),
    getAdminFakeRoomTreasury(token),
  ]);
  // Both game lists are merged before filtering. Tools and games that are not active are left out,
  // so a schedule may name a game that the map does not have.
  const active = [...games, ...vipGames].filter(({ slug, status }) => status === 'active' && !isTool(slug));
  return { games: new Map(active.map((game) => [game.id, game])), schedules, treasury };
};

/** The windows in which bots keep rooms open, and the dialog that changes them. */
export function useFakeRoomSchedules() {
  const { data, setData, isLoading, error } = useStaffData({
    queryKey: ['admin-fake-rooms'],
    load: loadAll,
    fallbackError: 'بارگذاری تنظیمات ناموفق بود',
  });
  const { games, schedules, treasury } = data ?? nothing;
  // Passed as a function, so React calls it without arguments at the first render and the draft
  // starts with no game.
  const [draft, setDraft] = useState(newScheduleDraft);
  const [isOpen, setOpen] = useState(false);
  const [editedId, setEditedId] = useState<string | null>(null);
  const [running, setRunning] = useState<'save' | 'delete' | null>(null);

  // Without loaded data there is nothing to change, and the held value stays as it is.
  const setSchedules = (change: (held: FakeRooms['schedules']) => FakeRooms['schedules']) =>
    setData((held) => held && { ...held, schedules: change(held.schedules) });
  const close = () => {
    setOpen(false);
    setEditedId(null);
  };
  const finish = (text: string) => {
    // Keeps the game just used, so that the next add starts with it while the other fields return
    // to their defaults.
    setDraft(newScheduleDraft(draft.gameId));
    close();
    showToast(text, 'success');
  };

  const saveFakeRoomSchedule = async () => {
    if (running) return;
    // Checked before running is set, so this early return leaves no request marked as running.
    if (!draft.gameId) return showToast('بازی را انتخاب کنید');
    setRunning('save');
    try {
      const body = scheduleBodyOf(draft);
      if (editedId) {
        const saved = await patchAdminFakeRoomSchedule(readSessionToken(), editedId, body);
        // The server's record replaces the old one, and the list is sorted again because the start
        // time may have changed.
        setSchedules((held) =>
          inOrder(held.map((schedule) => (schedule.id === saved.id ? saved : schedule))),
        );
      } else {
        const added = await postAdminFakeRoomSchedules(readSessionToken(), body);
        setSchedules((held) => inOrder([...held, added]));
      }
      // editedId is still the value of this render, although finish clears the state.
      finish(editedId ? 'بازه زمانی ویرایش شد' : 'بازه زمانی اضافه شد');
    } catch (failure) {
      showFailure(failure, 'ذخیره بازه ناموفق بود');
    }
    setRunning(null);
  };

  const deleteFakeRoomSchedule = async () => {
    const question =
      'با حذف این بازه، اتاق‌های فیک فعال آن هم حذف می‌شوند و به بات‌ها XP بازنده داده می‌شود. ادامه؟';
    // Asks for confirmation last, so nobody is asked while a request runs or when the draft is a
    // new window.
    if (running || !editedId || !confirm(question)) return;
    setRunning('delete');
    // Read once, for the delete and for the treasury request that follows it.
    const token = readSessionToken();
    try {
      await deleteAdminFakeRoomSchedule(token, editedId);
      setSchedules((held) => held.filter(({ id }) => id !== editedId));
      finish('بازه حذف شد');
      // Without an answer the last known numbers stay.
      getAdminFakeRoomTreasury(token)
        .then((latest) => setData((held) => held && { ...held, treasury: latest }))
        .catch(() => {});
    } catch (failure) {
      showFailure(failure, 'حذف ناموفق بود');
    }
    // Reached after success and failure alike, since the catch swallows the error. The treasury
    // request is not awaited, so the dialog is free before its answer.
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
      // Prefers the game of the last draft, then the first loaded one. With no games the value is
      // undefined, and the default parameter turns it into an empty id.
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
