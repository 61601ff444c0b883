import { type ReactNode, useEffect, useState } from 'react';
import type { TableArenaItemUse, TableArenaState } from '#runtime/rules/table-arena/state.ts';
import { describeItemUse } from './itemUseText.ts';

const persian = new Intl.NumberFormat('fa-IR');
const noticeMs = 2800;

/** A dark plate on which texts stay readable over the 3D view. */
export function Plate({ children, className = '' }: { children: ReactNode; className?: string }) {
  return (
    <div
      dir="rtl"
      className={`rounded-2xl border border-[#ffca7a40] bg-[#0b0906cc] px-4 py-1.5 text-center text-sm font-bold text-[#ffe9c7] ${className}`}
    >
      {children}
    </div>
  );
}

function ItemNotice({ text }: { text: string }) {
  const [isOver, setOver] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setOver(true), noticeMs);
    return () => clearTimeout(timer);
  }, []);
  return isOver ? null : <Plate>{text}</Plate>;
}

interface TableOverlaysProps {
  state: TableArenaState;
  viewerId: string | null;
  nameByPlayerId: ReadonlyMap<string, string>;
  isLoadShown: boolean;
  /** The player who looked at the shell is told what he saw. */
  isPeekTold: boolean;
  showsExtraShots: boolean;
}

const isTold = ({ kind, presentationEndsAt }: TableArenaItemUse, isPeekTold: boolean) =>
  kind !== 'peek' || (presentationEndsAt !== undefined && isPeekTold);

/** Fills the space under the players' badges: round and load above, used items below, so that faces stay free. */
export function TableOverlays(props: TableOverlaysProps) {
  const { isLoadShown, isPeekTold, nameByPlayerId, showsExtraShots, state, viewerId } = props;
  const { currentRound, extraShotsRemaining, lastItemUse, liveCount, shellsRemaining, status } = state;
  const notice =
    lastItemUse && isTold(lastItemUse, isPeekTold) && describeItemUse(lastItemUse, nameByPlayerId, viewerId);
  return (
    <>
      {/* In the line that names the winner at the end. */}
      {status !== 'finished' && (
        <div dir="rtl" className="absolute inset-x-0 -top-7 flex justify-center gap-2">
          <Plate className="py-0.5 text-xs">راند {persian.format(currentRound)}</Plate>
          {extraShotsRemaining > 0 && showsExtraShots && (
            <Plate className="py-0.5 text-xs text-[#ff9d6b]">
              شلیک باقی‌مانده: {persian.format(extraShotsRemaining)}
            </Plate>
          )}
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
                  <span className={`text-2xl leading-8 ${color}`}>{persian.format(count)}</span>
                  <span className="text-xs opacity-80">{label}</span>
                </p>
              ))}
            </div>
          </Plate>
        )}
        {notice && (
          <div className="absolute inset-x-3 bottom-2 flex justify-center">
            <ItemNotice key={lastItemUse.sequence} text={notice} />
          </div>
        )}
      </div>
    </>
  );
}
