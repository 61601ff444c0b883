/*
 * Draws how full a game is as a bar with Persian text beside it, which also serves screen readers.
 */
import type { GameCapacity } from '#rules/records/room.ts';
import { joinClasses } from '#ui/joinClasses.ts';

const persianNumber = new Intl.NumberFormat('fa-IR');

/** Number of people in the game's rooms compared with its limit. */
export function CapacityMeter({ capacity }: { capacity: GameCapacity }) {
  const { currentPlayers, maxPlayers } = capacity;
  // Only the bar is capped; the text keeps the real count. With 120 people and a limit of 100, the
  // bar is full and the text says 120 of 100.
  const value = Math.min(currentPlayers, maxPlayers);
  const text = `${persianNumber.format(currentPlayers)} از ${persianNumber.format(maxPlayers)}`;
  // 50 of 200 gives a width of 25%. A limit of 0 gives 0% instead of the NaN of 0 / 0.
  return (
    <div className="mt-1 flex items-center gap-2 text-xs font-bold">
      <span>ظرفیت بازی</span>
      {/* biome-ignore lint/a11y/useSemanticElements: the meter element cannot be styled alike in all browsers. */}
      <span
        role="meter"
        aria-label="ظرفیت بازی"
        aria-valuemin={0}
        aria-valuemax={maxPlayers}
        aria-valuenow={value}
        aria-valuetext={text}
        className="h-2.5 flex-1 overflow-hidden rounded-full bg-black/50"
      >
        <span
          className={joinClasses(
            'block h-full rounded-full transition-[width]',
            value === maxPlayers ? 'bg-[#fb5c7c]' : 'bg-[#5fd64b]',
          )}
          style={{ width: `${maxPlayers > 0 ? (value / maxPlayers) * 100 : 0}%` }}
        />
      </span>
      <span>{text}</span>
    </div>
  );
}
