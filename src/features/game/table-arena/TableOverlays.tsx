/*
 * Shows short game facts on plates laid over the table: the round, the extra shots left and the
 * contents of a fresh load. The numbers come straight from the state, while the flags from the
 * caller decide when the shots and the load may appear.
 */
import type { TableArenaState } from '#rules/table-arena/state.ts';
import { Plate } from './Plate.tsx';

/** Beside the menu button, where no face is ever shown. */
export function RoundBadge({ round }: { round: number }) {
  // Touches pass through the badge, and the safe area inset keeps it clear of a notch.
  return (
    <div className="pointer-events-none absolute z-1 top-[calc(env(safe-area-inset-top,0px)+0.8rem)] left-16">
      <Plate className="px-2.5 py-0.5 text-xs">راند {round}</Plate>
    </div>
  );
}

interface TableOverlaysProps {
  state: TableArenaState;
  isLoadShown: boolean;
  showsExtraShots: boolean;
}

/** Extra shots and load, under the players' badges. */
export function TableOverlays({ isLoadShown, showsExtraShots, state }: TableOverlaysProps) {
  const { extraShotsRemaining, liveCount, shellsRemaining } = state;
  // The extra shots hang above the container without taking up room. The status element stays
  // mounted while its plate comes and goes, so that screen readers can announce the new load.
  return (
    <>
      {extraShotsRemaining > 0 && showsExtraShots && (
        <div className="absolute inset-x-0 -top-7 flex justify-center">
          <Plate className="py-0.5 text-xs text-[#ff9d6b]">شلیک باقی‌مانده: {extraShotsRemaining}</Plate>
        </div>
      )}
      <div role="status">
        {isLoadShown && (
          <Plate className="mx-auto mt-2 w-fit px-6 py-3">
            <p className="font-display text-xl">اسلحه پر شد</p>
            <div className="mt-1 flex justify-center gap-8">
              {[
                { label: 'واقعی', count: liveCount, color: 'text-[#ff6b5e]' },
                { label: 'گلوله', count: shellsRemaining, color: 'text-white' },
              ].map(({ color, count, label }) => (
                <p key={label} className="flex flex-col-reverse">
                  <span className={`text-2xl leading-8 ${color}`}>{count}</span>
                  <span className="text-xs opacity-80">{label}</span>
                </p>
              ))}
            </div>
          </Plate>
        )}
      </div>
    </>
  );
}
