/*
 * Shows when a user was connected, one day and one page at a time. A first query gets the days
 * that have a report, and the chosen day, or else the first one listed, drives a second query for
 * its intervals. Older pages are reached by cursors, which are stacked so that the way back needs
 * no request for a previous cursor. What the body shows is decided from the state of both queries.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { getServerNow } from '#core/match/clock.ts';
import { getAdminUserPresence, getAdminUserPresenceDay } from '#core/rest/staff/adminPresence.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { QuietButton } from '../../lists/QuietButton.tsx';
import { askedOnce } from '../../lists/useStaffData.ts';
import { tehranFullDateFormat } from '../../tehranFormats.ts';
import { PresenceTrack } from './PresenceTrack.tsx';

interface PresenceHistoryDialogProps {
  userId: UserId;
  userName: string;
  onClose: () => void;
}

/**
 * A page received less than five seconds ago counts as fresh, so returning to it while it is
 * cached asks for nothing.
 */
const pageFreshMs = 5000;

export function PresenceHistoryDialog({ userId, userName, onClose }: PresenceHistoryDialogProps) {
  /** Cursors of the older pages that lead to the current one; empty on the day's first page. */
  const [chosen, setChosen] = useState<{ day: string; cursors: string[] }>({ day: '', cursors: [] });
  const days = useQuery({
    ...askedOnce,
    queryKey: ['admin-user-presence-days', userId],
    queryFn: ({ signal }) => getAdminUserPresence(userId, readSessionToken(), signal),
  });
  const known = days.data?.days ?? [];
  // A chosen day may drop out of the list after a refresh. Its cursors are then ignored too, since
  // they belong to that day, and the first known day is shown from its first page.
  const isChosen = known.includes(chosen.day);
  const day = isChosen ? chosen.day : known[0];
  const cursors = isChosen ? chosen.cursors : [];
  // The last cursor selects the page. With ['a', 'b'] the third page is shown; going to newer
  // intervals leaves ['a'], then [], which has no cursor and means the first page.
  const cursor = cursors.at(-1);
  // Day and cursor are part of the key, so each page is cached on its own.
  const page = useQuery({
    ...askedOnce,
    queryKey: ['admin-user-presence', userId, day, cursor],
    // The time is taken once the answer has arrived and is cached with it, so an open interval is
    // drawn up to that moment and does not grow on a later render.
    queryFn: async ({ signal }) => ({
      ...(await getAdminUserPresenceDay(userId, day ?? '', cursor, readSessionToken(), signal)),
      receivedAt: getServerNow(),
    }),
    enabled: day !== undefined,
    staleTime: pageFreshMs,
  });
  const nextBefore = page.data?.nextBefore ?? null;

  const body = () => {
    // Only a first load shows this note. A refresh keeps what is already on screen.
    if (days.isFetching && !days.data) return <Note text="در حال دریافت روزهای گزارش…" />;
    // No day means that the list of days failed to load or is empty; the two get different texts.
    if (!day) {
      return (
        <Note
          text={
            days.isError
              ? 'دریافت روزهای گزارش انجام نشد. دوباره امتحان کنید.'
              : 'در ۳۰ روز اخیر بازه‌ای ثبت نشده است.'
          }
        />
      );
    }
    if (page.isFetching && !page.data) return <Note text="در حال دریافت سابقه…" />;
    // A failed refresh also lands here, even though the older page may still be held.
    if (page.isError || !page.data) return <Note text="دریافت سابقه انجام نشد. دوباره امتحان کنید." />;
    const { intervals, receivedAt } = page.data;
    // `PresenceTrack` needs at least one interval to find its ends, so an empty page stops here.
    if (intervals.length === 0) return <Note text="برای این روز بازه‌ای ثبت نشده است." />;
    return <PresenceTrack intervals={intervals} day={day} receivedAt={receivedAt} />;
  };

  // The days are labelled from noon UTC, which is 15:30 in Tehran, so the label falls on the same
  // date. Choosing a day empties the cursors, as those of another day do not apply.
  return (
    <AppDialog open onClose={onClose} title="سابقهٔ حضور">
      <p className="truncate text-center text-lg font-extrabold">{userName}</p>
      <p className="text-center text-sm text-ink/70">بازه‌های اتصال به نوارو به وقت تهران</p>
      <div className="my-3 flex items-end gap-2">
        <SelectField
          size="sm"
          className="min-w-0 flex-1"
          label="روز گزارش"
          disabled={known.length === 0}
          placeholder={known.length === 0 ? 'روز گزارش' : undefined}
          options={known.map((value) => ({
            value,
            label: tehranFullDateFormat.format(new Date(`${value}T12:00:00Z`)),
          }))}
          value={day ?? ''}
          onChange={(event) => setChosen({ day: event.target.value, cursors: [] })}
        />
        <QuietButton
          disabled={days.isFetching || page.isFetching}
          onClick={() => {
            void days.refetch();
            // `refetch` runs even when a query is disabled, so without this test a request with an
            // empty day would go out.
            if (day) void page.refetch();
          }}
        >
          به‌روزرسانی
        </QuietButton>
      </div>
      {body()}
      {day && (cursor || nextBefore) && (
        <div className="mt-3 flex justify-between gap-2">
          <QuietButton disabled={!cursor} onClick={() => setChosen({ day, cursors: cursors.slice(0, -1) })}>
            بازه‌های جدیدتر
          </QuietButton>
          <QuietButton
            disabled={!nextBefore}
            onClick={() => nextBefore && setChosen({ day, cursors: [...cursors, nextBefore] })}
          >
            بازه‌های قدیمی‌تر
          </QuietButton>
        </div>
      )}
    </AppDialog>
  );
}

function Note({ text }: { text: string }) {
  return (
    <p className="rounded-2xl bg-white/80 px-3 py-6 text-center text-sm font-bold text-ink/70">{text}</p>
  );
}
