/*
 * Shows the daily windows for bot rooms, with a summary of the bots they need and a dialog to add
 * or edit one. One hook holds the state for all of it: a click on the timeline or on the add
 * button calls into that state, and the dialog reads the same object. While loading, or after an
 * error, a notice takes the place of the whole panel.
 */
import { useMemo } from 'react';
import { FloatingActionButton } from '#ui/buttons/FloatingActionButton.tsx';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { ScheduleDialog } from './ScheduleDialog.tsx';
import { ScheduleTimeline } from './ScheduleTimeline.tsx';
import { estimateBotTreasury } from './treasuryEstimate.ts';
import { type FakeRoomSchedulesState, useFakeRoomSchedules } from './useFakeRoomSchedules.ts';

/** The hours of the day in which bots keep rooms open. */
export function FakeRoomSchedulesPanel() {
  const state = useFakeRoomSchedules();
  if (state.isLoading) return <ListNotice text="در حال بارگذاری تنظیمات اتاق فیک..." />;
  if (state.error) return <ErrorNotice text={state.error} />;
  return (
    <>
      <div className="flex min-h-0 flex-1 flex-col gap-2 overflow-y-auto overscroll-contain pb-20">
        <p className="px-1 text-xs leading-5 font-bold text-ink/70">
          در بازه‌های فعال، اتاق‌های فیک با تعداد تصادفی بات بین minPlayers و maxPlayers ساخته می‌شوند. ساعت‌ها بر
          اساس تهران است. نیاز خزانه بر اساس اوج هم‌پوشانی بازه‌ها محاسبه می‌شود. امتیاز برنده و بازنده بعد از
          پایان اتاق از تنظیمات ربات‌ها خوانده می‌شود.
        </p>
        <TreasurySummary {...state} />
        <ScheduleTimeline schedules={state.schedules} onScheduleClick={state.edit} />
      </div>
      <FloatingActionButton aria-label="افزودن بازه زمانی" iconAlt="افزودن بازه زمانی" onClick={state.add} />
      <ScheduleDialog state={state} />
    </>
  );
}

/**
 * A treasury that is not known shows a dash, while a real 0 still shows as 0. The peak is written
 * only when it differs from the total: 3 rooms from 08:00 to 10:00 and 4 from 10:00 to 12:00 make
 * 7 in total, but 4 at once.
 */
function TreasurySummary({
  games,
  schedules,
  treasury,
}: Pick<FakeRoomSchedulesState, 'games' | 'schedules' | 'treasury'>) {
  const need = useMemo(() => estimateBotTreasury(schedules, games), [schedules, games]);
  return (
    <div className="flex flex-col gap-1 rounded-xl bg-white p-3 text-sm font-bold [&_b]:font-extrabold">
      <p>
        تعداد کل اتاق‌ها: <b>{need.totalRooms}</b>
        {need.peakRooms !== need.totalRooms && ` (اوج هم‌زمان ${need.peakRooms})`}
      </p>
      <p>
        حداقل خزانه: <b>{need.minBots}</b> · حداکثر خزانه: <b>{need.maxBots}</b>
      </p>
      <p>
        کل خزانه فعلی: <b>{treasury?.totalBots ?? '—'}</b> · خزانه درحال مصرف فعلی:{' '}
        <b>{treasury?.busyBots ?? '—'}</b>
      </p>
    </div>
  );
}
