/*
 * Turns a few base layouts into the complete list of formations, each with a variant that stands
 * further back, and places them for a kickoff. Ids, names and layouts are views of that one list,
 * so they cannot drift apart. Layouts are written from the home side, and the away side is the
 * same layout turned by half a circle.
 */
import type { FootballBody, FootballDisc, FootballSide } from './football.ts';
import { footballPitchHeight, footballPitchWidth } from './pitch.ts';

/** x from the centre line as a fraction of the pitch's width, y from the far goal line as a fraction of its length. */
export interface FootballSpot {
  x: number;
  y: number;
}

/**
 * Comes first in each layout and therefore gets number 1.
 */
const keeper: FootballSpot = { x: 0, y: 0.94 };
const forwardFormations = [
  {
    id: '2-2',
    name: '۲-۲',
    spots: [
      { x: -0.25, y: 0.78 },
      { x: 0.25, y: 0.78 },
      { x: -0.14, y: 0.62 },
      { x: 0.14, y: 0.62 },
    ],
  },
  {
    id: '1-2-1',
    name: '۱-۲-۱',
    spots: [
      { x: 0, y: 0.8 },
      { x: -0.28, y: 0.7 },
      { x: 0.28, y: 0.7 },
      { x: 0, y: 0.58 },
    ],
  },
  {
    id: '3-1',
    name: '۳-۱',
    spots: [
      { x: -0.3, y: 0.76 },
      { x: 0, y: 0.78 },
      { x: 0.3, y: 0.76 },
      { x: 0, y: 0.6 },
    ],
  },
  {
    id: '1-3',
    name: '۱-۳',
    spots: [
      { x: 0, y: 0.8 },
      { x: -0.3, y: 0.62 },
      { x: 0, y: 0.6 },
      { x: 0.3, y: 0.62 },
    ],
  },
];

/**
 * A defender at 0.78 moves back to 0.85; one at 0.8 would reach 0.87 and is held at 0.86.
 */
const defensiveSetback = 0.07;
/** Leaves space in front of the goalkeeper. */
const deepestDefence = 0.86;

const formations = forwardFormations.flatMap(({ id, name, spots }) => [
  { id, name, spots: [keeper, ...spots] },
  {
    id: `${id}-defensive`,
    name,
    spots: [keeper, ...spots.map(({ x, y }) => ({ x, y: Math.min(deepestDefence, y + defensiveSetback) }))],
  },
]);

/** Every formation in display order; variants that stand further back end in "-defensive". */
export const footballFormationIds: readonly string[] = formations.map(({ id }) => id);
export const footballFormationNames: ReadonlyMap<string, string> = new Map(
  formations.map(({ id, name }) => [id, name]),
);
export const footballFormationLayouts: ReadonlyMap<string, readonly FootballSpot[]> = new Map(
  formations.map(({ id, spots }) => [id, spots]),
);

function placeFormation(side: FootballSide, formationId: string): FootballDisc[] {
  // An unknown id gives a side without discs instead of an error.
  const spots = footballFormationLayouts.get(formationId) ?? [];
  // A spot at (0.25, 0.78) lands at 75% of the width and 78% of the length for home, and at 25%
  // and 22% for away.
  return spots.map(({ x, y }, index) => ({
    id: `${side}-${index + 1}`,
    side,
    num: index + 1,
    x: footballPitchWidth * (side === 'home' ? 0.5 + x : 0.5 - x),
    y: footballPitchHeight * (side === 'home' ? y : 1 - y),
    vx: 0,
    vy: 0,
  }));
}

/** Positions for a kickoff. */
export function createFootballKickoff(
  homeFormationId: string,
  awayFormationId: string,
): { discs: FootballDisc[]; ball: FootballBody } {
  return {
    discs: [...placeFormation('home', homeFormationId), ...placeFormation('away', awayFormationId)],
    ball: { x: footballPitchWidth / 2, y: footballPitchHeight / 2, vx: 0, vy: 0 },
  };
}
