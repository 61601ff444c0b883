import type { FootballBody, FootballDisc } from '#rules/football/football.ts';
import { footballPitchHeight, footballPitchWidth } from '#rules/football/pitch.ts';

/** Everything that moves on the pitch, in pitch units. */
export interface FootballBodies {
  discs: FootballDisc[];
  ball: FootballBody;
}

export const emptyPitch = (): FootballBodies => ({
  discs: [],
  ball: { x: footballPitchWidth / 2, y: footballPitchHeight / 2, vx: 0, vy: 0 },
});

/** Copies that do not move. */
export const restingBodies = ({ discs, ball }: FootballBodies): FootballBodies => ({
  discs: discs.map((disc) => ({ ...disc, vx: 0, vy: 0 })),
  ball: { ...ball, vx: 0, vy: 0 },
});

export const copyBodies = ({ discs, ball }: FootballBodies): FootballBodies => ({
  discs: discs.map((disc) => ({ ...disc })),
  ball: { ...ball },
});

function between<Body extends FootballBody>(before: FootballBody, after: Body, part: number): Body {
  return {
    ...after,
    x: before.x + part * (after.x - before.x),
    y: before.y + part * (after.y - before.y),
  };
}

/** Positions between two steps of a simulation, with the same discs in the same order. */
export function bodiesBetween(before: FootballBodies, after: FootballBodies, part: number): FootballBodies {
  return {
    discs: after.discs.map((disc, index) => between(before.discs[index] ?? disc, disc, part)),
    ball: between(before.ball, after.ball, part),
  };
}
