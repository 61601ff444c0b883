/*
 * Supplies what gallery scenes share: fixed board props, an order of graphics qualities and a row
 * of buttons. `satisfies` checks the props against the board's type and keeps their own narrower
 * types.
 */
import type { BoardProps } from '#board-kit/boardProps.ts';
import type { GraphicsQuality } from '#core/settings/graphics.ts';

/** What a board gets besides its state and players when no match page is around it. */
export const boardWithoutMatch = {
  roomId: '',
  matchId: '',
  matchStarted: true,
  paused: false,
  inputEnabled: true,
  resultShown: false,
  roomPlayers: new Map(),
  floatingMessages: new Map(),
  drawSeat: () => null,
  playArea: null,
  actionHost: null,
} satisfies Partial<BoardProps>;

/**
 * A cycle through all three: high, optimized, medium and back to high.
 */
export const otherQuality: Record<GraphicsQuality, GraphicsQuality> = {
  high: 'optimized',
  medium: 'high',
  optimized: 'medium',
};

/**
 * Each key is both the label and the React key of its button.
 */
export function ActionButtons({ actions }: { actions: Record<string, () => void> }) {
  return (
    <div className="flex flex-wrap gap-1 p-1">
      {Object.entries(actions).map(([name, act]) => (
        <button key={name} type="button" className="bg-white/20 px-1" onClick={act}>
          {name}
        </button>
      ))}
    </div>
  );
}
