/*
 * Draws the panel over the floor from the latest round, the user's elimination and the outcome. An
 * outcome overrides everything else: it replaces the title and removes the subtitle, the colour
 * sample and the timer. Otherwise the phase of the round picks the texts, and only the move phase
 * shows a countdown, as a number and as a shrinking bar.
 */
import type { ColorFloorRound } from '#rules/records/realtime.ts';
import { colorFloorMoveMs } from '#rules/sharedCharacter.ts';
import type { FloorOutcome } from './floorView.ts';
import { colorFloorPalette } from './palette.ts';

interface ColorFloorHudProps {
  round: ColorFloorRound | null;
  /** `performance.now()` when the round's snapshot arrived. */
  receivedAt: number;
  survivors: number;
  eliminated: boolean;
  outcome: FloorOutcome | null;
}

const outcomeTitles: Record<FloorOutcome, string> = { won: 'برنده شدی!', lost: 'بازی را باختی' };

/**
 * The order of the checks matters: the outcome wins over the round, and a missing round means that
 * no snapshot has arrived yet. The colour's name is looked up early but returned only in the drop
 * and move phases, so a preview does not reveal it.
 */
function floorTitle(round: ColorFloorRound | null, outcome: FloorOutcome | null): string {
  if (outcome) return outcomeTitles[outcome];
  if (!round) return 'آماده‌سازی زمین';
  const { name } = colorFloorPalette[round.target];
  if (round.phase === 'survival') return 'کاشی‌های سقوط‌کننده';
  if (round.phase === 'drop') return `رنگ امن · ${name}`;
  return round.phase === 'move' ? name : 'آماده باش';
}

/**
 * Elimination is checked before the phase, so a fallen player is not told to step on a tile. The
 * drop phase has no subtitle; null leaves the paragraph out.
 */
function subtitleOf(round: ColorFloorRound | null, eliminated: boolean): string | null {
  if (eliminated) return 'حذف شدی، تماشاگر ادامهٔ بازی هستی';
  if (round?.phase === 'survival') return 'پیش از سقوط از کاشی‌های قرمز دور شو';
  if (round?.phase === 'move') return 'روی مکعب هم‌رنگ برو';
  return round?.phase === 'preview' ? 'تا اعلام رنگ منتظر بمان' : null;
}

/** The panel above the floor: what to do now, and how much time is left for it. */
export function ColorFloorHud({ round, receivedAt, survivors, eliminated, outcome }: ColorFloorHudProps) {
  const isSurvival = round?.phase === 'survival';
  // The colour is secret until it is announced.
  const hasTarget = !outcome && (round?.phase === 'move' || round?.phase === 'drop');
  // Null hides the sample and the timer, and leaves the title in the panel's white.
  const target = round && hasTarget ? colorFloorPalette[round.target] : null;
  const subtitle = outcome ? null : subtitleOf(round, eliminated);
  // The number is rounded up: 2900 ms shows 3, and 2000 ms shows 2. It changes only when a new
  // round is passed in, while the bar runs on by itself between snapshots.
  const isTimed = round?.phase === 'move' && !outcome;
  return (
    <div className="pointer-events-none absolute inset-x-0 top-[calc(env(safe-area-inset-top,0px)+3.25rem)] z-1 flex justify-center px-4">
      <section
        dir="rtl"
        className="relative w-full max-w-80 overflow-hidden rounded-2xl bg-[#0d1630c7] px-3 pt-1 pb-1.5 text-center text-white"
      >
        <div className="flex items-center justify-between gap-1">
          <span className="min-w-14 whitespace-nowrap text-start text-[#b9c7e6] text-xs">
            {round && !isSurvival && `مرحله ${round.stage}`}
          </span>
          <div className="flex items-center gap-2">
            {target && (
              <span
                className="size-5 shrink-0 rounded-md border-2 border-white/70"
                style={{ background: target.swatch, boxShadow: `0 0 12px ${target.swatch}` }}
              />
            )}
            <output
              className={`whitespace-nowrap font-extrabold leading-6 ${outcome ? 'text-2xl' : 'text-lg'}`}
              style={{ color: target?.swatch }}
            >
              {floorTitle(round, outcome)}
            </output>
            {isTimed && target && (
              <span
                role="timer"
                className="font-extrabold text-2xl leading-6"
                style={{ color: target.swatch }}
              >
                {Math.ceil(round.remainingMs / 1000)}
              </span>
            )}
          </div>
          <span className="min-w-14 whitespace-nowrap text-end text-[#b9c7e6] text-xs">
            {round && `${survivors} بازمانده`}
          </span>
        </div>
        {subtitle && <p className="text-xs leading-4">{subtitle}</p>}
        {isTimed && target && (
          <TimeBar
            key={`${receivedAt} ${round.remainingMs} ${round.stage}`}
            color={target.swatch}
            leftMs={Math.max(0, round.remainingMs - (performance.now() - receivedAt))}
          />
        )}
      </section>
    </div>
  );
}

/** Shrinks to nothing while the time runs out. */
function TimeBar({ color, leftMs }: { color: string; leftMs: number }) {
  return (
    <div
      ref={(bar) => {
        // The bar starts at the share of the move phase that is left, so one mounted halfway
        // begins at half width instead of full. The cap keeps it inside the panel if more time is
        // left than `colorFloorMoveMs`.
        const share = Math.min(1, leftMs / colorFloorMoveMs);
        // The browser runs this animation without further renders. The caller's `key` changes with
        // each new round shown, which mounts a fresh bar and corrects any drift from the server's
        // clock. `bar` is null when React detaches the ref.
        bar?.animate([{ transform: `scaleX(${share})` }, { transform: 'scaleX(0)' }], {
          duration: leftMs,
          fill: 'forwards',
        });
      }}
      className="absolute inset-x-0 bottom-0 h-1 origin-right"
      style={{ background: color }}
    />
  );
}
