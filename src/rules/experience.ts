/** XP needed in level 1, and how much more each further level needs. */
const xpBaseCapacity = 80;
const xpCapacityStep = 240;

export interface XpLevelInfo {
  level: number;
  totalXp: number;
  /** Total XP at which this level starts. */
  currentLevelStartXp: number;
  currentLevelCapacity: number;
  currentLevelXp: number;
  nextLevelXp: number;
  /** "100/560" */
  progressText: string;
}

export function xpLevelCapacity(level: number): number {
  return xpBaseCapacity + (level - 1) * xpCapacityStep;
}

export function xpLevelStart(level: number): number {
  if (level <= 1) return 0;
  // Sum of the XP of all levels below.
  return (level - 1) * xpBaseCapacity + (((level - 1) * (level - 2)) / 2) * xpCapacityStep;
}

export function levelForXp(total: number): number {
  if (!Number.isFinite(total)) return 1;
  let level = 1;
  while (total >= xpLevelStart(level + 1)) level += 1;
  return level;
}

export function getXpLevelInfo(xp: number): XpLevelInfo {
  const totalXp = Number.isFinite(xp) ? Math.max(0, xp) : 0;
  const level = levelForXp(totalXp);
  const currentLevelStartXp = xpLevelStart(level);
  const currentLevelCapacity = xpLevelCapacity(level);
  const currentLevelXp = totalXp - currentLevelStartXp;
  return {
    level,
    totalXp,
    currentLevelStartXp,
    currentLevelCapacity,
    currentLevelXp,
    nextLevelXp: currentLevelStartXp + currentLevelCapacity,
    progressText: `${currentLevelXp}/${currentLevelCapacity}`,
  };
}
