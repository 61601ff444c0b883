import type { CastleRequirements } from '#rules/records/progression.ts';

export interface CastleProgress {
  /** 0 to 100. */
  progressPercent: number;
  progressLabel: string;
  isReady: boolean;
  isLoaded: boolean;
  isMaxLevel: boolean;
}

const readyLabel = 'آماده ارتقا';

export function castleProgress(requirements: CastleRequirements | null): CastleProgress {
  if (!requirements) {
    return { progressPercent: 0, progressLabel: '…', isReady: false, isLoaded: false, isMaxLevel: false };
  }
  if (requirements.isMaxLevel) {
    return {
      progressPercent: 100,
      progressLabel: 'تکمیل شده',
      isReady: false,
      isLoaded: true,
      isMaxLevel: true,
    };
  }
  const { items, playerLevel } = requirements;
  const all = playerLevel ? [...items, playerLevel] : items;
  const done = all.filter((requirement) => requirement.hasEnoughLevel).length;
  const isReady = done >= all.length;
  return {
    progressPercent: all.length > 0 ? Math.round((done / all.length) * 100) : 100,
    progressLabel: isReady ? readyLabel : `${done}/${all.length}`,
    isReady,
    isLoaded: true,
    isMaxLevel: false,
  };
}
