import type { FootballBody, FootballDisc, FootballSide } from '#rules/football/football.ts';
import {
  createFootballShot,
  type FootballShot,
  footballFixedStep,
  stepFootballSim,
} from '#rules/football/simulation.ts';

export interface FootballPosition {
  discs: FootballDisc[];
  ball: FootballBody;
}

/** The position in which a shot ends. */
export interface PlayedShot extends FootballPosition {
  scoredSide: FootballSide | null;
  durationMs: number;
}

/** Simulates a shot to its end; null when the shot is impossible. */
export function playFootballShot(
  { ball, discs }: FootballPosition,
  shot: FootballShot,
  pitchItemId: string | null,
): PlayedShot | null {
  const sim = createFootballShot(discs, ball, shot, pitchItemId);
  if (!sim) return null;
  let steps = 0;
  for (; !sim.done; steps += 1) stepFootballSim(sim);
  return {
    discs: sim.discs,
    ball: sim.ball,
    scoredSide: sim.scoredSide,
    durationMs: Math.ceil(steps * footballFixedStep * 1000),
  };
}
