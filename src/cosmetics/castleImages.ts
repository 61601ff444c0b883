import { mediaUrl } from '#media/mediaUrl.ts';

export type MinerType = 'xp' | 'gem';

const castleImages = [
  mediaUrl('src/assets/castle/level-1.webp'),
  mediaUrl('src/assets/castle/level-2.webp'),
  mediaUrl('src/assets/castle/level-3.webp'),
  mediaUrl('src/assets/castle/level-4.webp'),
] as const;

/** Levels that have their own castle, ascending. */
export const castleImageLevels = castleImages.map((_, index) => index + 1);

export const castleBaseImage = mediaUrl('src/assets/castle/base.png');

/** Higher levels use the highest castle. */
export function castleImageForLevel(level: number): string {
  const index = Math.min(castleImages.length, Math.max(1, Math.floor(level))) - 1;
  return castleImages[index] ?? castleImages[0];
}

/** By miner level; each row has the pictures of an empty, a half full and a full miner. */
const minerImages: Record<MinerType, readonly (readonly string[])[]> = {
  xp: [
    [
      mediaUrl('src/assets/castle/xp-miner-1-empty.png'),
      mediaUrl('src/assets/castle/xp-miner-1-half.png'),
      mediaUrl('src/assets/castle/xp-miner-1-full.png'),
    ],
    [
      mediaUrl('src/assets/castle/xp-miner-2-empty.png'),
      mediaUrl('src/assets/castle/xp-miner-2-half.png'),
      mediaUrl('src/assets/castle/xp-miner-2-full.png'),
    ],
  ],
  gem: [
    [
      mediaUrl('src/assets/castle/gem-miner-1-empty.png'),
      mediaUrl('src/assets/castle/gem-miner-1-half.png'),
      mediaUrl('src/assets/castle/gem-miner-1-full.png'),
    ],
    Array(3).fill(mediaUrl('src/assets/castle/gem-miner-2.png')),
  ],
};

/** Seconds that a miner takes to fill. */
const fillSeconds: Record<MinerType, number> = { xp: 50, gem: 30 };

/** Null for a level without a miner. */
export function minerImage(type: MinerType, level: number, secondsLeft: number): string | null {
  const fill = secondsLeft === 0 ? 100 : (1 - secondsLeft / fillSeconds[type]) * 100;
  const stage = fill < 20 ? 0 : fill < 80 ? 1 : 2;
  return minerImages[type][level - 1]?.[stage] ?? null;
}
