import { Refusal } from '../refusal.ts';

/** Rate limit by key. The window starts with the key's first call. */
export function createLimit(now: () => number, allowed: number, windowMs: number) {
  const windows = new Map<string, { calls: number; endsAt: number }>();

  function current(key: string) {
    const found = windows.get(key);
    return found && found.endsAt > now() ? found : undefined;
  }

  return {
    /** Throws when the key has used up its calls. */
    check(key: string, message = 'تعداد درخواست‌ها بیش از حد مجاز است.') {
      const window = current(key);
      if (!window || window.calls < allowed) return;
      throw new Refusal(message, 429, { retryAfter: Math.ceil((window.endsAt - now()) / 1000) });
    },
    count(key: string) {
      const window = current(key);
      if (window) window.calls += 1;
      else {
        for (const [past, { endsAt }] of windows) if (endsAt <= now()) windows.delete(past);
        windows.set(key, { calls: 1, endsAt: now() + windowMs });
      }
    },
    forget: (key: string) => windows.delete(key),
  };
}
