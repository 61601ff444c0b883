import { createStore } from 'zustand/vanilla';
import { withoutJoiners } from '../messages/joiners.ts';

interface DailyLimitDialogState {
  dialog: null | 'limit' | 'subscription';
  /** The server's sentence about another player whose day is used up; null when it is the user's own. Kept while the
   * dialog closes. */
  othersLimit: string | null;
  /** Does nothing while a dialog is open. */
  open: (othersLimit?: string) => void;
  openSubscription: () => void;
  close: () => void;
}

export const dailyLimitDialogStore = createStore<DailyLimitDialogState>()((set) => ({
  dialog: null,
  othersLimit: null,
  open: (othersLimit) =>
    set(({ dialog }) => (dialog ? {} : { dialog: 'limit', othersLimit: othersLimit ?? null })),
  openSubscription: () => set({ dialog: 'subscription' }),
  close: () => set({ dialog: null }),
}));

const dailyLimitText = /^(?:به سقف|بازیکن «[^»]+» به سقف) .+ بازی روزانه رسیده/s;
const aboutAnother = /^بازیکن «/;

/** Opens the dialog for the daily limit if that was the error; returns whether it was. */
export function handleDailyGameLimitError({ code, message }: { code?: unknown; message?: unknown }): boolean {
  const isDailyLimit =
    code === 'DAILY_GAME_LIMIT' ||
    (typeof message === 'string' && dailyLimitText.test(withoutJoiners(message)));
  if (isDailyLimit) {
    const isAnothers = typeof message === 'string' && aboutAnother.test(message);
    dailyLimitDialogStore.getState().open(isAnothers ? message : undefined);
  }
  return isDailyLimit;
}
