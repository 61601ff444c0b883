/*
 * Turns processor count and total memory into a range of users for each scenario. Memory and
 * processor each give a range of their own, the smaller one limits the result, and floor, cap and
 * factor then shape it. Finally the computed assumption is filled in, and the voice scenario is
 * converted from people to rooms.
 */
import type { SystemMetrics } from '#rules/records/staffServer.ts';
import { formatNumber } from '#ui/text/format.ts';
import { capacityScenarios } from './scenarios.ts';

export type Bottleneck = 'CPU' | 'RAM' | 'ترکیبی';

interface UsersRange {
  min: number;
  max: number;
}

export interface CapacityScenario extends UsersRange {
  id: string;
  title: string;
  description: string;
  /** What is counted. */
  unit: string;
  bottleneck: Bottleneck;
  assumptions: string[];
}

export interface CapacityEstimate {
  hardwareNote: string;
  scenarios: CapacityScenario[];
}

export type Hardware = Pick<SystemMetrics, 'cpuCount'> & {
  memory: Pick<SystemMetrics['memory'], 'totalBytes'>;
};

const usableMemory = 0.42;
const seatsPerRoom = 8;

/**
 * The higher cost gives the lower count. The small constant keeps a cost of zero from dividing by
 * zero.
 */
function usersRange(budget: number, [lowCost, highCost]: [number, number]): UsersRange {
  return { min: budget / Math.max(highCost, 0.0001), max: budget / Math.max(lowCost, 0.0001) };
}

const clampRound = (value: number, low: number, high: number) =>
  Math.max(low, Math.min(high, Math.round(value)));

/**
 * Compares the low ends before rounding and clamping. With 1198 users by processor and 1911 by
 * memory the ratio is 0.63, so the processor is the limit.
 */
function capacityBottleneck(cpuMin: number, ramMin: number): Bottleneck {
  const ratio = cpuMin / Math.max(ramMin, 1);
  if (ratio > 1.35) return 'RAM';
  return ratio < 0.75 ? 'CPU' : 'ترکیبی';
}

/** `factor` lowers the upper end only. */
function estimateScenario(ram: UsersRange, cpu: UsersRange, floor: number, cap: number, factor: number) {
  const min = clampRound(Math.min(ram.min, cpu.min), floor, cap);
  // The factor could push the upper end below the lower one, so min serves as its floor.
  const max = Math.max(min, clampRound(Math.min(ram.max, cpu.max) * factor, min, cap));
  return { min, max, bottleneck: capacityBottleneck(cpu.min, ram.min) };
}

const rangeText = (min: number, max: number) => `~${formatNumber(min)}-${formatNumber(max)}`;

/** A guess of how many users the hardware carries at once in each kind of load. */
export function estimateServerCapacity({ cpuCount, memory }: Hardware): CapacityEstimate {
  // A count of zero or NaN is taken as one core.
  const cores = Math.max(1, cpuCount || 1);
  const memoryMb = memory.totalBytes / 1024 ** 2;
  // One core at 70 %; each further one adds little to a server with one process.
  const cpuBudget = 0.7 * (1 + (cores - 1) * 0.18);
  const memoryText = memoryMb >= 1024 ? `${(memoryMb / 1024).toFixed(1)} GB` : `${Math.round(memoryMb)} MB`;

  const scenarios = capacityScenarios.map((scenario): CapacityScenario => {
    const { assumptions, cap, cpuCost, description, factor, floor, id, isPerMatch, memoryCost, title, unit } =
      scenario;
    const ram = usersRange(memoryMb * usableMemory, memoryCost);
    // A cost per match is charged against 85 % of the budget and then doubled into players: 1.078
    // * 0.85 / 0.028 gives 32.7 matches, or 65 players.
    const perMatch = usersRange(cpuBudget * 0.85, cpuCost);
    const cpu = isPerMatch
      ? { min: perMatch.min * 2, max: perMatch.max * 2 }
      : usersRange(cpuBudget, cpuCost);
    const { bottleneck, ...users } = estimateScenario(ram, cpu, floor, cap, factor);
    let { min, max } = users;
    // Made for each scenario, but used only where the assumptions hold "…".
    let computed = `${rangeText(Math.floor(min / 2), Math.floor(max / 2))} matches`;
    if (id === 'voice_relay') {
      // Of 154 to 302 people, 55 % are seated, which is 85 to 166. Divided by 8 and rounded down,
      // that makes 10 to 20 rooms.
      const seatedMin = clampRound(min * 0.55, seatsPerRoom, cap);
      const seatedMax = clampRound(max * 0.55, seatedMin, cap);
      computed = `${rangeText(seatedMin, seatedMax)} people seated`;
      min = Math.max(1, Math.floor(seatedMin / seatsPerRoom));
      max = Math.max(min, Math.floor(seatedMax / seatsPerRoom));
    }
    return {
      id,
      title,
      description,
      unit,
      min,
      max,
      bottleneck,
      assumptions: assumptions.map((text) => (text === '…' ? computed : text)),
    };
  });
  return { hardwareNote: `${cores} CPU · ${memoryText} RAM · single-process Node · approx.`, scenarios };
}

export const formatUsersRange = ({ min, max }: UsersRange): string =>
  min === max ? `~ ${formatNumber(min)}` : `${formatNumber(min)} – ${formatNumber(max)}`;
