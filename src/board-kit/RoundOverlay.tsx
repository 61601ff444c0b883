/*
 * Shows the current round and the number of rounds on a card that lets taps through; the caller
 * decides when it appears and goes.
 */
import { layerIndex } from '#ui/layers.ts';
import './overlays.css';

interface RoundOverlayProps {
  currentRound: number;
  rounds: number;
}

/** Announces the next round over the whole screen. */
export function RoundOverlay({ currentRound, rounds }: RoundOverlayProps) {
  // Left to right, so that "2 / 5" keeps its order on a right-to-left page.
  return (
    <div
      dir="ltr"
      className="pointer-events-none fixed inset-0 grid place-items-center"
      style={{ zIndex: layerIndex('guide') }}
    >
      <div role="status" className="round-card animate-round-overlay">
        <p className="text-xs font-bold tracking-[0.3em] text-white/60 uppercase">Round</p>
        <p className="font-display text-7xl leading-none text-white">
          {currentRound}
          <span className="mx-2 text-white/40">/</span>
          {rounds}
        </p>
      </div>
    </div>
  );
}
