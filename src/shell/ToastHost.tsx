/*
 * Draws the toasts of toastStore at the top of the page and times their end. The store says which
 * toasts exist, while local state holds those on screen and those fading out. One effect copies
 * new toasts in, a second gives each its timers, and the end of the last timer removes the toast
 * from both places.
 */
import { useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { useStore } from 'zustand';
import { removeToast, type ToastRecord, type ToastType, toastStore } from '#core/messages/toastStore.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { layerIndex } from '#ui/layers.ts';
import './toast.css';

const defaultDurationMs = 3000;
const leavingMs = 300;
const shownAtOnce = 5;

/** Unknown types count as errors. */
const toastColorClass = (type: ToastType) =>
  ({ success: 'toast-success', info: 'toast-info', error: 'toast-error' })[type] ?? 'toast-error';

export function ToastHost() {
  // A toast withdrawn from the store is filtered out of the render at once, without the leaving
  // style, although its entry in the local list stays until its timers end.
  const toasts = useStore(toastStore, (state) => state.toasts);
  const [shown, setShown] = useState<ToastRecord[]>([]);
  const [leavingIds, setLeavingIds] = useState<string[]>([]);
  const timers = useRef(new Map<string, ReturnType<typeof setTimeout>>());
  // Whoever showed a toast may take it back before its time.
  const kept = shown.filter(({ id }) => toasts.some((toast) => toast.id === id));

  useEffect(() => {
    if (toasts.length === 0) return;
    setShown((current) => {
      const added = toasts.filter(({ id }) => !current.some((toast) => toast.id === id));
      // Keeps the newest five: with four on screen and three added, the two oldest of the seven
      // drop out. Returning the same array when nothing is new avoids a needless render.
      return added.length > 0 ? [...current, ...added].slice(-shownAtOnce) : current;
    });
  }, [toasts]);

  useEffect(() => {
    const running = timers.current;
    const remove = (id: string) => {
      setShown((current) => current.filter((toast) => toast.id !== id));
      setLeavingIds((current) => current.filter((leaving) => leaving !== id));
      running.delete(id);
      removeToast(id);
    };
    for (const { id, durationMs = defaultDurationMs } of shown) {
      // The effect runs again whenever the list changes, and without this check every toast on
      // screen would get a second timer.
      if (running.has(id)) continue;
      const leave = () => {
        setLeavingIds((current) => [...current, id]);
        // The second timer takes the first one's place in the map, so unmounting can still cancel
        // it. A toast with the default duration thus goes after 3000 + 300 ms.
        running.set(
          id,
          setTimeout(() => remove(id), leavingMs),
        );
      };
      running.set(id, setTimeout(leave, durationMs));
    }
  }, [shown]);

  // Kept apart from the effect above, whose cleanup would run on every change of the list and cut
  // short the toasts already counting down.
  useEffect(() => {
    const running = timers.current;
    return () => {
      for (const timer of running.values()) clearTimeout(timer);
      running.clear();
    };
  }, []);

  return createPortal(
    <div
      lang="fa"
      dir="rtl"
      className="pointer-events-none fixed inset-x-0 top-20 mx-auto flex w-full max-w-md flex-col items-center gap-2 px-4"
      style={{ zIndex: layerIndex('toast') }}
    >
      {kept.map(({ id, message, type }) => (
        <div
          key={id}
          role="status"
          className={joinClasses('toast', toastColorClass(type), leavingIds.includes(id) && 'toast-leaving')}
        >
          {message}
        </div>
      ))}
    </div>,
    document.body,
  );
}
