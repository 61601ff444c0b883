import type { BoardProps } from '#board-kit/boardProps.ts';
import { type BilliardsBall, isBilliardsBallOf } from '#rules/billiards/billiards.ts';
import type { GamePlayer } from '#rules/records/match.ts';

const groups = ['تک‌رنگ', 'راه‌راه'];
const ballsPerPlayer = 7;

interface GroupCardsProps extends Pick<BoardProps, 'drawSeat'> {
  players: readonly GamePlayer[];
  /** During a shot those that have not dropped yet, so that the score does not run ahead of it. */
  balls: readonly BilliardsBall[];
}

/** The two players with their groups of balls, around the table. The line above may reach down to the badges. */
export function BilliardsGroupCards({ balls, drawSeat, players }: GroupCardsProps) {
  const countPotted = (index: number) =>
    ballsPerPlayer - balls.filter(({ number }) => isBilliardsBallOf(index, number)).length;
  return players.slice(0, 2).map(({ id }, index) => (
    <div key={id} className={`flex items-center gap-2 ${index === 1 ? 'flex-row-reverse' : ''}`}>
      {drawSeat(id)}
      <div dir="rtl" className="self-end rounded-xl bg-night/85 px-2.5 py-1 text-center text-white">
        <p className="text-xs opacity-80">{groups[index]}</p>
        <p dir="ltr" className="font-bold">
          {countPotted(index).toLocaleString('fa-IR')} / ۷
        </p>
      </div>
    </div>
  ));
}
