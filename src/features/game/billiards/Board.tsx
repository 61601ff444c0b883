/*
 * Lays out the billiards screen: the room behind, the players' cards, and the table as a picture,
 * a ring and two canvases, one for the balls and one for the cue. The table hook gets the match
 * state and the sounds, and returns the refs it works on and the handlers for the ball canvas. A
 * shot it reports goes out as a move, and its list of balls in play feeds the cards.
 */
import type { CSSProperties } from 'react';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import { type BilliardsState, billiardsBallRadius } from '#rules/billiards/billiards.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { cueCanvasHeight, cueCanvasWidth } from './cue.ts';
import { BilliardsGroupCards } from './GroupCards.tsx';
import type { BilliardsMoves } from './game.ts';
import { useBilliardsSounds } from './sounds.ts';
import { TablePicture } from './TablePicture.tsx';
import { billiardsOuterHeight, billiardsOuterWidth, billiardsPixelsPerUnit } from './table.ts';
import { useBilliardsTable } from './useBilliardsTable.ts';
import './billiards.css';

export { unlockBilliardsAudio as unlockAudio } from './sounds.ts';
export { BilliardsTutorial as Tutorial } from './Tutorial.tsx';

/**
 * Ball radius as a percentage of the table's outer width, in container units, so the ring scales
 * with the table: radius 10 in a width of 1000 would give 1cqw.
 */
const ringStyle: CSSProperties & Record<'--ball-radius', string> = {
  '--ball-radius': `${(100 * billiardsBallRadius) / billiardsOuterWidth}cqw`,
};

const roomUrl = gameMediaUrl('src/features/game/billiards/download/club-floor.webp');

export function Board({
  state,
  currentUserId,
  inputEnabled,
  paused,
  sendMove,
  drawSeat,
}: BoardProps<BilliardsState, BilliardsMoves>) {
  const sounds = useBilliardsSounds(state.status === 'playing', paused);
  const { ballsInPlay, canvas, ring, stick, handlers } = useBilliardsTable({
    state,
    userId: currentUserId,
    enabled: inputEnabled,
    paused,
    sounds,
    onShoot: (shot) => sendMove('billiards:shoot', shot),
  });

  // Changing a canvas's width or height clears it. Both sizes come from module constants, so a
  // render does not wipe what was drawn.
  return (
    <section className="billiards">
      <AssetImage src={roomUrl} className="billiards-room" />
      <div className="billiards-players">
        <BilliardsGroupCards players={state.players} balls={ballsInPlay} drawSeat={drawSeat} />
      </div>
      <div className="billiards-area">
        <div className="billiards-table">
          <TablePicture />
          <div ref={ring} className="billiards-ring" style={ringStyle} />
          <canvas
            ref={canvas}
            className="billiards-balls"
            role="img"
            aria-label="میز بیلیارد"
            width={billiardsOuterWidth * billiardsPixelsPerUnit}
            height={billiardsOuterHeight * billiardsPixelsPerUnit}
            {...handlers}
          />
          <canvas
            ref={stick}
            className="billiards-stick"
            aria-hidden
            width={cueCanvasWidth}
            height={cueCanvasHeight}
          />
        </div>
      </div>
    </section>
  );
}
