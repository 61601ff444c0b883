import type { BoardProps } from '#runtime/board/boardProps.ts';
import type { BilliardsState } from '#runtime/rules/billiards/billiards.ts';

const groups = ['تک‌رنگ', 'راه‌راه'];

/** The two players with their groups of balls, around the table. */
export function BilliardsGroupCards({
  drawSeat,
  state,
}: Pick<BoardProps<BilliardsState>, 'drawSeat' | 'state'>) {
  return state.players.slice(0, 2).map(({ id }, index) => (
    <div key={id} className={`flex items-center gap-2 ${index === 1 ? 'flex-row-reverse' : ''}`}>
      {drawSeat(id)}
      <div dir="rtl" className="rounded-xl bg-night/85 px-2.5 py-1 text-center text-white">
        <p className="text-xs opacity-80">{groups[index]}</p>
        <p dir="ltr" className="font-bold">
          {(state.score[id] ?? 0).toLocaleString('fa-IR')} / ۷
        </p>
      </div>
    </div>
  ));
}
