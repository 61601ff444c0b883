/*
 * Shows the current trick and the trump choice with plain images, without Phaser. A completed
 * trick is recognised by the table having been emptied, so a hook compares each state with the one
 * before and rebuilds the finished trick from both. That trick is shown being gathered for a fixed
 * time and then gives way to the current one. The chooser appears for the hakem when it is their
 * turn; otherwise a line of text stands in during the choice.
 */
import { useEffect, useRef, useState } from 'react';
import { cardFaceAssetKey } from '#cosmetics/cardAtlas.ts';
import type { HokmSuit, HokmTrickPlay } from '#rules/hokm/cards.ts';
import type { HokmState } from '#rules/hokm/hokm.ts';
import type { UserId } from '#rules/records/ids.ts';
import { cardKey } from '#rules/sharedRules.ts';
import { AssetCanvasImage } from '#ui/pictures/AssetCanvasImage.tsx';
import { gatheringMs } from './dealTiming.ts';
import { hokmBackgroundUrl } from './game.ts';
import { collectedCardAngles, trickCardAngle } from './layout.ts';
import { HokmTrumpChooser, trumpChoiceText } from './TrumpChooser.tsx';
import { countTricks } from './trick.ts';

interface FinishedTrick {
  plays: HokmTrickPlay[];
  winnerUserId: UserId;
}

/** The last completed trick during its animation, else null. */
function useFinishedTrick(state: HokmState): FinishedTrick | null {
  const { currentTrick, lastPlay, players, trickLeaderUserId } = state;
  const tricks = countTricks(state);
  // Starts with the present count, so a trick completed before mounting isn't animated.
  const seen = useRef<{ plays: HokmTrickPlay[]; tricks: number }>({ plays: [], tricks });
  const [finished, setFinished] = useState<FinishedTrick | null>(null);

  useEffect(() => {
    const { plays, tricks: earlierTricks } = seen.current;
    // Stored before the checks, so the next comparison starts from this state whether or not a
    // trick was found.
    seen.current = { plays: currentTrick, tricks };
    // With four players: three cards lay on the table, now none. The fourth was never seen there
    // and comes from lastPlay.
    const isComplete = currentTrick.length === 0 && plays.length > 0 && plays.length === players.length - 1;
    // After a lost connection the cards may be those of an earlier trick.
    if (isComplete && tricks === earlierTricks + 1 && lastPlay && trickLeaderUserId) {
      // The winner of a trick leads the next one, so the new leader is taken as the winner.
      setFinished({ plays: [...plays, lastPlay], winnerUserId: trickLeaderUserId });
    }
  }, [currentTrick, lastPlay, players.length, trickLeaderUserId, tricks]);

  useEffect(() => {
    if (!finished) return;
    // A newer trick clears this timer first, so it gets its full time.
    const timer = setTimeout(() => setFinished(null), gatheringMs);
    return () => clearTimeout(timer);
  }, [finished]);
  return finished;
}

function HokmTrickCollect({ plays, winnerUserId }: FinishedTrick) {
  const [isCollected, setIsCollected] = useState(false);
  useEffect(() => {
    // The first render shows the cards as laid; changing the pose a frame later gives the CSS
    // transition something to start from.
    const frame = requestAnimationFrame(() => setIsCollected(true));
    return () => cancelAnimationFrame(frame);
  }, []);
  return (
    <div className="relative h-16 w-11">
      {plays.map(({ card, userId }, index) => {
        const isWinner = userId === winnerUserId;
        // Centred around zero: four cards sit at -27, -9, 9 and 27 px.
        const across = (index - (plays.length - 1) / 2) * 18;
        const pose = isCollected
          ? `rotate(${collectedCardAngles[index % 4]}deg) scale(${isWinner ? 1.12 : 0.94})`
          : `translateX(${across}px) rotate(${trickCardAngle(index)}deg)`;
        return (
          <AssetCanvasImage
            key={cardKey(card)}
            assetKey={cardFaceAssetKey(card)}
            alt={cardKey(card)}
            className="hokm-collected"
            style={{ transform: pose, transitionDelay: `${60 * index}ms`, zIndex: isWinner ? 10 : index }}
          />
        );
      })}
    </div>
  );
}

interface FallbackTableProps {
  state: HokmState;
  currentUserId: UserId | null;
  onChooseTrump: (suit: HokmSuit) => void;
}

/** Shown when Phaser can't start: displays the tricks and lets the hakem choose the trump. */
export function HokmFallbackTable({ state, currentUserId, onChooseTrump }: FallbackTableProps) {
  const finished = useFinishedTrick(state);
  const isChoosing = state.phase === 'choosing_trump';
  const isHakem = currentUserId !== null && currentUserId === state.hakemUserId;
  // The chooser needs the turn as well as the role; a hakem who is not on turn gets the text.
  const canChoose = isChoosing && isHakem && state.currentTurnUserId === currentUserId;
  return (
    <div className="relative size-full">
      <AssetCanvasImage assetKey={hokmBackgroundUrl} className="absolute inset-0 size-full object-cover" />
      <div className="absolute inset-0 m-auto flex w-72 flex-col justify-center gap-3">
        {isChoosing && !canChoose && <p className="board-banner hokm-banner">{trumpChoiceText(isHakem)}</p>}
        <div className="hokm-fallback-panel">
          {finished ? (
            <HokmTrickCollect key={finished.plays.map(({ card }) => cardKey(card)).join()} {...finished} />
          ) : state.currentTrick.length === 0 ? (
            <p>{state.phase === 'playing' ? 'دست جدید' : isChoosing && 'منتظر انتخاب حکم'}</p>
          ) : (
            state.currentTrick.map(({ card }, index) => (
              <AssetCanvasImage
                key={cardKey(card)}
                assetKey={cardFaceAssetKey(card)}
                alt={cardKey(card)}
                className="hokm-laid"
                style={{ rotate: `${trickCardAngle(index)}deg` }}
              />
            ))
          )}
          {canChoose && <HokmTrumpChooser isHakem hand={state.myHand} onChoose={onChooseTrump} />}
        </div>
      </div>
    </div>
  );
}
