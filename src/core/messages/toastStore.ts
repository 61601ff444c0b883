import { createStore } from 'zustand/vanilla';
import { handleDailyGameLimitError } from '../rest/dailyLimit.ts';
import { createId } from './createId.ts';
import { translateServerMessage } from './translateServerMessage.ts';

export type ToastType = 'error' | 'success' | 'info';

export interface ToastRecord {
  id: string;
  message: string;
  type: ToastType;
  /** Default duration of the toast host when missing. */
  durationMs?: number;
}

interface ToastState {
  /** Oldest first. */
  toasts: ToastRecord[];
  /** Returns the toast's id, with which it can be removed early; undefined when another dialog tells the message. */
  showToast: (message: string, type?: ToastType, durationMs?: number) => string | undefined;
  removeToast: (id: string) => void;
}

export const toastStore = createStore<ToastState>()((set) => ({
  toasts: [],
  showToast: (message, type = 'error', durationMs) => {
    if (type === 'error' && handleDailyGameLimitError({ message })) return undefined;
    const toast = { id: createId(), message: translateServerMessage(message), type, durationMs };
    set(({ toasts }) => ({ toasts: [...toasts, toast] }));
    return toast.id;
  },
  removeToast: (id) => set(({ toasts }) => ({ toasts: toasts.filter((toast) => toast.id !== id) })),
}));

export const { showToast, removeToast } = toastStore.getState();
