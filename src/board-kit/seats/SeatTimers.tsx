import { joinClasses } from '#ui/joinClasses.ts';
import { formatCountdown, type SeatClock, turnBarColorClass } from './seatClock.ts';

/** Remaining time of the player's turn, and of his grace period when disconnected, above the avatar. */
export function SeatTimers({ clock: { turnPercent, offlineSeconds } }: { clock: SeatClock }) {
  return (
    <div className="absolute bottom-full mb-1 flex flex-col items-center gap-1">
      {offlineSeconds !== null && (
        <span className="rounded-full bg-ember px-2 text-[10px] leading-4 font-bold whitespace-nowrap text-white">
          آفلاین {formatCountdown(offlineSeconds)}
        </span>
      )}
      {turnPercent !== null && (
        <span className="flex items-center gap-1 rounded-full bg-night/75 px-1 py-0.5">
          <svg
            viewBox="0 0 12 12"
            className="size-3 text-white"
            fill="none"
            stroke="currentColor"
            aria-hidden
          >
            <circle cx="6" cy="6" r="5" strokeWidth="1.6" />
            <path d="M6 3.2V6l1.9 1.3" strokeWidth="1.6" strokeLinecap="round" strokeLinejoin="round" />
          </svg>
          <span className="h-2 w-16 overflow-hidden rounded-full border border-ink/60 bg-ink/60">
            <span
              className={joinClasses(
                // Without a transition of its own: moving a fraction of a pixel would draw every frame of the turn.
                'block h-full rounded-full transition-colors duration-200',
                turnBarColorClass(turnPercent),
              )}
              style={{ translate: `${turnPercent - 100}%` }}
            />
          </span>
        </span>
      )}
    </div>
  );
}
