import type { CharacterPose } from '../sharedCharacter.ts';

/** Red plays at x < 0, blue at x > 0. */
export type VolleyballSide = 0 | 1;

/** The court lies around the origin, with the net on x = 0. */
export const courtHalfLength = 8;
export const courtHalfWidth = 4;

/** Height of the net and the volume around a player from which the ball bounces, in units. */
export const volleyballBody = {
  netHeight: 2.4,
  /** Above the feet of a player in the air. */
  bodyCenter: 1,
  bodyHalfHeight: 1.05,
  bodyRadius: 0.64,
  /** The body is wider below its middle by this part of the radius. */
  bodyTaper: 0.3,
  ballRadius: 0.36,
};

/** Bottom edge of the net. */
export const netBottom = 1.4;
/** Height of the body of a player on the ground, as a part of its height in the air. */
export const standingHeight = 0.78;
/** A player whose feet are higher than this is in the air. */
export const groundTolerance = 0.015;

/** Team by position in the list of players. */
export const sideOfPlace = (place: number): VolleyballSide => (place % 2 === 0 ? 0 : 1);

/** Players of a team start in a row and face the net. */
export function volleyballSpawnPose(place: number, playerCount: number): CharacterPose {
  const side = sideOfPlace(place);
  const teamSize = Math.ceil((playerCount - side) / 2);
  return {
    x: side === 0 ? -4 : 4,
    y: 0,
    z: ((Math.floor(place / 2) + 0.5) / teamSize - 0.5) * 6,
    yaw: side === 0 ? Math.PI / 2 : -Math.PI / 2,
    motion: 'idle',
  };
}

/** Half of a body's outline from bottom to top, as points relative to its centre. */
export function bodyOutline(verticalScale: number): { radius: number; height: number }[] {
  const { bodyHalfHeight, bodyRadius, bodyTaper } = volleyballBody;
  return Array.from({ length: 33 }, (_, index) => {
    const angle = (Math.PI * index) / 32;
    const rise = -Math.cos(angle);
    return {
      radius: bodyRadius * (1 - bodyTaper * rise) * Math.sin(angle),
      height: bodyHalfHeight * rise * verticalScale,
    };
  });
}

/** Height of the body's centre above the feet. Its bottom is at the same height in the air and on the ground. */
export const bodyCenterHeight = (verticalScale: number) =>
  volleyballBody.bodyCenter - volleyballBody.bodyHalfHeight * (1 - verticalScale);
