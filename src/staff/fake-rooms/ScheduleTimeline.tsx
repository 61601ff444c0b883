/*
 * Draws the windows as coloured bars on a 24-hour axis. Windows become bars, bars get lanes so
 * that overlapping ones lie in separate rows, and positions across the chart are percentages of
 * the day. The legend and the bars take their colours from the same order of games, which must
 * stay shared for them to agree. A click on a bar is traced back to its window and handed to the
 * caller.
 */
import { useLayoutEffect, useRef } from 'react';
import type { FakeRoomSchedule } from '#rules/records/staffContent.ts';
import { formatClockTime, minutesPerDay, tehranMinuteOfDay } from '#rules/scheduleTimes.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { assignScheduleLanes, type ScheduleBar, scheduleBars, scheduleGameColor } from './scheduleBars.ts';

const scheduleLaneHeight = 28;
const scheduleLaneGap = 4;
/**
 * Distance between the tops of two lanes: 28 + 4 = 32, so lane 2 starts 64 pixels down.
 */
const scheduleLanePitch = scheduleLaneHeight + scheduleLaneGap;
/**
 * Every second hour from 0 to 24, both ends included, which makes 13 labels.
 */
const labelledHours = Array.from({ length: 13 }, (_, index) => index * 2);

/**
 * Minute 360, which is 06:00, gives 25%. Widths use it as well, since a length scales like a
 * position.
 */
const percentOfDay = (minutes: number) => `${(minutes / minutesPerDay) * 100}%`;

interface ScheduleTimelineProps {
  schedules: readonly FakeRoomSchedule[];
  onScheduleClick?: (schedule: FakeRoomSchedule) => void;
}

/** The enabled windows on a day in Tehran; all of them while none is enabled. */
export function ScheduleTimeline({ schedules, onScheduleClick }: ScheduleTimelineProps) {
  const enabled = schedules.filter((schedule) => schedule.enabled);
  const shown = enabled.length > 0 ? enabled : schedules;
  // A Map keeps the place of a game's first window, and that place picks the colour. A game
  // without a name is listed under its id.
  const games = new Map(shown.map(({ gameId, gameName }) => [gameId, gameName || gameId]));
  // Read anew on each render; no timer here moves the red line in between.
  const now = tehranMinuteOfDay();
  return (
    <section className="rounded-xl bg-white p-3">
      <div className="flex flex-wrap items-center justify-between gap-2">
        <h3 className="font-extrabold">نمودار ۲۴ ساعته اتاق فیک</h3>
        {enabled.length === 0 && shown.length > 0 && (
          <span className="rounded-lg bg-[#fff4d6] px-2 py-1 text-xs font-bold text-[#7a4b00]">
            همه غیرفعال‌اند — همه بازه‌ها نمایش داده شد
          </span>
        )}
      </div>
      <p className="text-xs leading-5 font-bold text-ink/70">
        ساعت تهران · هر نوار یک بازه است · عدد = حداکثر اتاق
      </p>
      {shown.length === 0 ? (
        <p className="py-8 text-center font-bold text-ink/70">هنوز بازه‌ای برای نمایش وجود ندارد.</p>
      ) : (
        <>
          <ul className="my-2 flex flex-wrap gap-1.5">
            {[...games].map(([gameId, name]) => (
              <li
                key={gameId}
                className="flex items-center gap-1.5 rounded-full bg-ink/8 px-2.5 py-1 text-xs font-bold"
              >
                <span
                  className="size-2.5 rounded-full"
                  style={{ background: scheduleGameColor(gameId, [...games.keys()]) }}
                />
                <bdi>{name}</bdi>
              </li>
            ))}
          </ul>
          <DayChart
            bars={assignScheduleLanes(shown.flatMap(scheduleBars))}
            gameOrder={[...games.keys()]}
            now={now}
            onBarClick={({ scheduleId }) => {
              // A window over midnight has two bars with the same scheduleId, so either half opens
              // the same window.
              const schedule = schedules.find(({ id }) => id === scheduleId);
              if (schedule) onScheduleClick?.(schedule);
            }}
          />
          <p className="mt-2 text-xs font-bold text-ink/70">
            خط قرمز = ساعت فعلی تهران ({formatClockTime(now)}) · بازه‌های هم‌پوشان در ردیف جدا
          </p>
        </>
      )}
    </section>
  );
}

interface DayChartProps {
  bars: readonly ScheduleBar[];
  gameOrder: readonly string[];
  /** Minute of the day. */
  now: number;
  onBarClick: (bar: ScheduleBar) => void;
}

function DayChart({ bars, gameOrder, now, onBarClick }: DayChartProps) {
  const scroller = useRef<HTMLDivElement>(null);
  // Keeps the minute of the first render. The effect below runs once, so later renders do not pull
  // the chart away from where the user scrolled it.
  const firstNow = useRef(now);
  // On a phone only a part of the day is in sight: first the current hour.
  useLayoutEffect(() => {
    const element = scroller.current;
    if (!element) return;
    // Puts the current time in the middle of the visible part. With a chart 520 wide, 300 of it
    // visible, at minute 720: 260 - 150 = 110. Near midnight the result may lie outside the range,
    // and the browser clamps it. The sum counts from the left edge, which relies on the scroller's
    // ltr direction.
    element.scrollLeft = (element.scrollWidth * firstNow.current) / minutesPerDay - element.clientWidth / 2;
  }, []);
  // Lanes count from 0, so the highest one plus 1 is the number of rows. The extra 0 keeps one row
  // when there are no bars, where Math.max alone would give -Infinity. Two rows are 2 * 32 - 4 =
  // 60 pixels high, as no gap follows the last.
  const laneCount = 1 + Math.max(0, ...bars.map(({ lane }) => lane));
  return (
    <div ref={scroller} dir="ltr" className="overflow-x-auto overscroll-x-contain pb-1">
      <div className="min-w-[520px] px-3">
        <div className="relative h-5 text-[11px] font-bold text-ink/70" aria-hidden="true">
          {labelledHours.map((hour) => (
            <span key={hour} className="absolute -translate-x-1/2" style={{ left: percentOfDay(hour * 60) }}>
              {String(hour).padStart(2, '0')}
            </span>
          ))}
        </div>
        <div className="rounded-lg bg-[#eef3fa] py-1">
          <div className="relative" style={{ height: laneCount * scheduleLanePitch - scheduleLaneGap }}>
            {labelledHours.slice(1).map((hour) => (
              <span
                key={hour}
                className="absolute -inset-y-1 border-l border-dashed border-ink/20"
                style={{ left: percentOfDay(hour * 60) }}
              />
            ))}
            {bars.map((bar) => (
              <Bar
                key={bar.key}
                bar={bar}
                color={scheduleGameColor(bar.gameId, gameOrder)}
                onClick={() => onBarClick(bar)}
              />
            ))}
            <span
              title={`الان ${formatClockTime(now)}`}
              className="absolute -inset-y-1 w-0.5 -translate-x-1/2 bg-[#e11d48]"
              style={{ left: percentOfDay(now) }}
            />
          </div>
        </div>
      </div>
    </div>
  );
}

/**
 * One bar, placed by its minutes and its lane. The width is at least 0.8% of the day, about 11.5
 * minutes, so that a very short window can still be seen and clicked.
 */
function Bar({ bar, color, onClick }: { bar: ScheduleBar; color: string; onClick: () => void }) {
  const { enabled, endMin, gameName, labelEnd, labelStart, lane, maxRooms, startMin } = bar;
  // These are the hours of the whole window, not of this bar: both halves of 22:00 to 02:00 say
  // the same in the tooltip.
  const hours = `${labelStart} تا ${labelEnd}`;
  return (
    <button
      type="button"
      title={`${gameName} · ${hours} · حداکثر ${maxRooms} اتاق${enabled ? '' : ' · غیرفعال'}`}
      aria-label={`ویرایش بازه ${gameName}`}
      className={joinClasses(
        'absolute overflow-clip rounded-md text-xs font-extrabold text-black',
        !enabled && 'opacity-45',
      )}
      style={{
        left: percentOfDay(startMin),
        width: `max(0.8%, ${percentOfDay(endMin - startMin)})`,
        top: lane * scheduleLanePitch,
        height: scheduleLaneHeight,
        background: color,
      }}
      onClick={onClick}
    >
      {/* Stays in sight while the chart is scrolled. */}
      <span className="sticky left-0 flex w-fit max-w-full items-center gap-1 px-1.5">
        <bdi className="truncate">{gameName}</bdi>
        <span className="shrink-0 rounded bg-white/75 px-1 leading-4">{maxRooms}</span>
      </span>
    </button>
  );
}
