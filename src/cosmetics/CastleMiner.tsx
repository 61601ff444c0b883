/*
 * Places a miner beside the castle and plays a burst of icons for each collection. A press comes
 * from MinerButton through `collect`, which adds a burst id to the state and then tells the
 * parent. Each CollectBurst removes its own id when it ends, so several can overlap.
 */
import { useState } from 'react';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { CollectBurst } from './CollectBurst.tsx';
import { type MinerType, minerImage } from './castleImages.ts';
import { MinerButton } from './MinerButton.tsx';

interface CastleMinerProps {
  type: MinerType;
  level: number;
  secondsLeft: number;
  canCollect: boolean;
  onCollect?: () => void;
}

/** Position in per cent of the castle's box. */
const places: Record<MinerType, string> = {
  xp: 'left-[11%] w-[20%]',
  gem: 'right-[14%] w-[30%]',
};
const tooltipPlaces: Record<MinerType, string> = { xp: '-ml-4', gem: 'ml-6' };

/** One of the two miners beside the castle, with the animation of collected icons. */
export function CastleMiner({ type, level, secondsLeft, canCollect, onCollect }: CastleMinerProps) {
  // Ids of the bursts still flying; they serve as React keys too.
  const [bursts, setBursts] = useState<number[]>([]);
  const image = minerImage(type, level, secondsLeft);
  if (!image) return null;

  const collect = () => {
    if (!canCollect) return;
    // The random fraction keeps two presses within one millisecond apart. With equal ids, the end
    // of one burst would remove both.
    setBursts((running) => [...running, Date.now() + Math.random()]);
    onCollect?.();
  };
  return (
    <div className={`absolute top-[55%] z-20 -translate-y-1/2 ${places[type]}`}>
      <MinerButton
        type={type}
        secondsLeft={secondsLeft}
        canCollect={canCollect}
        onCollect={collect}
        tooltipClassName={tooltipPlaces[type]}
      >
        <AssetImage src={image} draggable={false} className="w-full" />
      </MinerButton>
      {bursts.map((id) => (
        <CollectBurst
          key={id}
          type={type}
          className="absolute bottom-0 left-1/2"
          onComplete={() => setBursts((running) => running.filter((burst) => burst !== id))}
        />
      ))}
    </div>
  );
}
