/*
 * Loads the number of free daily games, lets staff change it and saves it. One phase value steers
 * the field, the button and its label, so loading, failure and saving cannot overlap. The number
 * stays a text while it is being edited and is checked only on saving.
 */
import { useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getAdminGameLimits, patchAdminGameLimits } from '#core/rest/staff/adminContent.ts';
import { freeDailyGameLimitMax } from '#rules/administrativeDefaults.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { NumberField } from '../../lists/NumberField.tsx';
import { useLoad } from '../../lists/useLoad.ts';
import { CardError, StaffCard } from '../StaffCard.tsx';
import { readDailyLimit } from './dailyLimitDraft.ts';

/**
 * Goes from loading to loaded or failed. Saving starts from loaded and returns there whatever the
 * outcome; failed is left by a retry, or by a new token.
 */
type Phase = 'loading' | 'failed' | 'loaded' | 'saving';

/** How many games a day are free without a subscription. It can be saved only after the current number is known. */
export function DailyGameLimitCard({ token }: { token: string }) {
  // Only fills the disabled field until the real number is there; it cannot be saved in that
  // state.
  const [text, setText] = useState('10');
  const [phase, setPhase] = useState<Phase>('loading');
  const [error, setError] = useState<string | null>(null);
  const [retries, setRetries] = useState(0);

  // The retry button raises `retries`, which changes this key and so asks for the load again with
  // the same token.
  useLoad(`${token} ${retries}`, async (isCurrent) => {
    setPhase('loading');
    setError(null);
    try {
      const { freeDailyGameLimit } = await getAdminGameLimits(token);
      // An answer that is no longer current must not overwrite the state of a newer load.
      if (!isCurrent()) return;
      setText(String(freeDailyGameLimit));
      setPhase('loaded');
    } catch (failure) {
      if (!isCurrent()) return;
      setError(messageOf(failure, 'دریافت تنظیمات ناموفق بود'));
      setPhase('failed');
    }
  });

  const save = async () => {
    const limit = readDailyLimit(text);
    // The phase is still loaded here, so the field stays open for a correction.
    if (limit === null) return setError('عدد صحیح بین ۰ تا ۱۰۰٬۰۰۰ وارد کنید');
    setPhase('saving');
    setError(null);
    try {
      const { freeDailyGameLimit } = await patchAdminGameLimits(token, limit);
      setText(String(freeDailyGameLimit));
      showToast('سقف روزانه بازی ذخیره شد', 'success');
    } catch (failure) {
      setError(messageOf(failure, 'ذخیره تنظیمات ناموفق بود'));
    }
    // Also reached after a failed save: the typed text is kept and can be sent again.
    setPhase('loaded');
  };

  const isLoaded = phase === 'loaded';
  // Needs no entry for failed, since that phase shows the retry button instead.
  const saveTexts = { loading: 'در حال دریافت...', saving: 'در حال ذخیره...', loaded: 'ذخیره' };
  return (
    <StaffCard
      title="سقف روزانه بازی رایگان"
      note="مجموع بازی‌های کاربران بدون اشتراک فعال در هر روز؛ شروع هر بازی یک بار حساب می‌شود. سهمیه ساعت ۰۰:۰۰ به وقت تهران تازه می‌شود. کاربران دارای اشتراک محدودیت ندارند."
    >
      <NumberField
        min={0}
        max={freeDailyGameLimitMax}
        label="تعداد بازی در روز"
        hint="مقدار پیش‌فرض: ۱۰. مقدار صفر، بازی رایگان را متوقف می‌کند."
        disabled={!isLoaded}
        value={text}
        onChange={setText}
      />
      <CardError text={error} />
      {phase === 'failed' ? (
        <Button3D text="تلاش دوباره" height="38px" onClick={() => setRetries(retries + 1)} />
      ) : (
        <Button3D text={saveTexts[phase]} color="green" height="38px" disabled={!isLoaded} onClick={save} />
      )}
    </StaffCard>
  );
}
