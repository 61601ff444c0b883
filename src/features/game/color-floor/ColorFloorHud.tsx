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

function floorTitle(round: ColorFloorRound | null, outcome: FloorOutcome | null): string {
  if (outcome) return outcomeTitles[outcome];
  if (!round) return 'آماده‌سازی زمین';
  const { name } = colorFloorPalette[round.target];
  if (round.phase === 'survival') return 'کاشی‌های سقوط‌کننده';
  if (round.phase === 'drop') return `رنگ امن · ${name}`;
  return round.phase === 'move' ? name : 'آماده باش';
}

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
  const target = round && hasTarget ? colorFloorPalette[round.target] : null;
  const subtitle = outcome ? null : subtitleOf(round, eliminated);
  const isTimed = round?.phase === 'move' && !outcome;
  return (
    <div className="pointer-events-none absolute inset-x-0 top-[calc(env(safe-area-inset-top,0px)+3.5rem)] flex justify-center px-4">
      <section
        dir="rtl"
        className="relative w-full max-w-80 overflow-hidden rounded-2xl border border-white/20 bg-[#0d1630d9] px-4 pt-2 pb-3 text-white shadow-[0_8px_24px_#0008]"
      >
        {round && (
          <div className="flex justify-between text-[#b9c7e6] text-xs">
            <span>{isSurvival ? '' : `مرحله ${round.stage}`}</span>
            <span>{survivors} بازمانده</span>
          </div>
        )}
        <div className="mt-1 flex items-center gap-3">
          {target && (
            <span
              className="size-10 shrink-0 rounded-lg border-2 border-white/70"
              style={{ background: target.swatch, boxShadow: `0 0 18px ${target.swatch}` }}
            />
          )}
          <div className="min-w-0 flex-1">
            <output
              className={`block font-extrabold ${outcome ? 'py-1 text-center text-3xl' : 'text-xl'}`}
              style={{ color: target?.swatch }}
            >
              {floorTitle(round, outcome)}
            </output>
            {subtitle && <p className="text-[13px] leading-5">{subtitle}</p>}
          </div>
          {isTimed && target && (
            <span role="timer" className="font-extrabold text-3xl" style={{ color: target.swatch }}>
              {Math.ceil(round.remainingMs / 1000)}
            </span>
          )}
        </div>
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
        const share = Math.min(1, leftMs / colorFloorMoveMs);
        bar?.animate([{ transform: `scaleX(${share})` }, { transform: 'scaleX(0)' }], {
          duration: leftMs,
          fill: 'forwards',
        });
      }}
      className="absolute inset-x-0 bottom-0 h-1.5 origin-right"
      style={{ background: color }}
    />
  );
}
