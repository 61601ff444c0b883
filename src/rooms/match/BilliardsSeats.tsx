/*
 * Puts each player's seat next to a badge with the ball group and score, mirrored for the second
 * player.
 */
import type { BilliardsState } from '#runtime/rules/billiards/billiards.ts';
import { Seat, type SeatFacts } from './SeatRow.tsx';

const groups = ['تک‌رنگ', 'راه‌راه'];

/** The two players' cards, which the billiards board places around its table. */
export function BilliardsSeats({ state, ...facts }: SeatFacts & { state: BilliardsState }) {
  // There are only two group names, so further players are cut off. A player without a score shows
  // zero.
  return state.players.slice(0, 2).map((player, index) => (
    <div key={player.id} className={`flex items-center gap-2 ${index === 1 ? 'flex-row-reverse' : ''}`}>
      <Seat {...facts} state={state} player={player} />
      <div dir="rtl" className="rounded-xl bg-night/75 px-2.5 py-1 text-center text-white">
        <p className="text-xs opacity-80">{groups[index]}</p>
        <p className="font-bold">{(state.score[player.id] ?? 0).toLocaleString('fa-IR')} / ۷</p>
      </div>
    </div>
  ));
}
