import { createStore } from 'zustand/vanilla';
import { withoutJoiners } from '../messages/joiners.ts';

interface DailyLimitDialogState {
  dialog: null | 'limit' | 'subscription';
  /** Does nothing while a dialog is open. */
  open: () => void;
  openSubscription: () => void;
  close: () => void;
}

export const dailyLimitDialogStore = createStore<DailyLimitDialogState>()((set) => ({
  dialog: null,
  open: () => set(({ dialog }) => ({ dialog: dialog ?? 'limit' })),
  openSubscription: () => set({ dialog: 'subscription' }),
  close: () => set({ dialog: null }),
}));

const dailyLimitText = /^(?:به سقف|بازیکن «[^»]+» به سقف) .+ بازی روزانه رسیده/s;

/** Opens the dialog for the daily limit if that was the error; returns whether it was. */
export function handleDailyGameLimitError({ code, message }: { code?: unknown; message?: unknown }): boolean {
  const isDailyLimit =
    code === 'DAILY_GAME_LIMIT' ||
    (typeof message === 'string' && dailyLimitText.test(withoutJoiners(message)));
  if (isDailyLimit) dailyLimitDialogStore.getState().open();
  return isDailyLimit;
}
