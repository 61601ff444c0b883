/*
 * Wraps a miner's picture in a button with a speech bubble. When the miner is full, the bubble is
 * open and a press on either one collects. Otherwise a press toggles the bubble with the remaining
 * seconds, which closes by itself after a while or on a press elsewhere. The parent supplies the
 * seconds; nothing is counted down here.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import type { MinerType } from './castleImages.ts';

interface MinerButtonProps {
  type: MinerType;
  secondsLeft: number;
  canCollect: boolean;
  onCollect: () => void;
  /** Positions the speech bubble above the miner. */
  tooltipClassName?: string;
  /** The miner's picture. */
  children: ReactNode;
}

const tooltipMs = 4000;
const names: Record<MinerType, string> = { gem: 'جمع کردن جم', xp: 'جمع کردن XP' };

/** A miner's button: collects when it is full, else shows the remaining time. */
export function MinerButton({
  type,
  secondsLeft,
  canCollect,
  onCollect,
  tooltipClassName,
  children,
}: MinerButtonProps) {
  // Encloses picture and bubble, so that a press on either counts as inside.
  const box = useRef<HTMLDivElement>(null);
  // Whether the player asked for the remaining time; it matters only while nothing can be
  // collected.
  const [isAsked, setIsAsked] = useState(false);
  const isTooltipOpen = canCollect || isAsked;

  useEffect(() => {
    // A full miner needs no timer, as its bubble stays open. If `isAsked` is still true once the
    // miner is emptied, the effect runs again and the bubble gets a fresh 4 seconds.
    if (canCollect || !isAsked) return;
    const timer = setTimeout(() => setIsAsked(false), tooltipMs);
    const closeOutside = (event: MouseEvent) => {
      // Without the check for `box`, the mousedown of a second press would close the bubble and
      // the click after it would open it again.
      if (event.target instanceof Node && !box.current?.contains(event.target)) setIsAsked(false);
    };
    window.addEventListener('mousedown', closeOutside);
    return () => {
      clearTimeout(timer);
      window.removeEventListener('mousedown', closeOutside);
    };
  }, [canCollect, isAsked]);

  // Shared by the picture and the bubble, so both act alike.
  const press = () => {
    if (canCollect) onCollect();
    else setIsAsked((asked) => !asked);
  };
  return (
    <div ref={box} data-miner-tooltip className="relative">
      <button
        type="button"
        aria-label={canCollect ? names[type] : `${names[type]}: ${secondsLeft} ثانیه`}
        className="press block w-full"
        onPointerDown={sinkWhilePressed}
        onClick={press}
      >
        {children}
      </button>
      {isTooltipOpen && (
        <button
          type="button"
          tabIndex={-1}
          aria-hidden="true"
          className={joinClasses('miner-tooltip', canCollect && 'is-ready', tooltipClassName)}
          style={{ backgroundColor: type === 'gem' ? '#f3cf9c' : '#a9dcff' }}
          onClick={press}
        >
          {canCollect ? (
            <SpriteIcon name={type === 'gem' ? 'gem' : 'level'} size={32} alt={type} className="block!" />
          ) : (
            <span dir="ltr">{secondsLeft}s</span>
          )}
        </button>
      )}
    </div>
  );
}
