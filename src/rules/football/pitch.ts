/**
 * Dimensions of disc football in pitch units: x runs across the pitch, y from the top goal line to the bottom one. The
 * pictures have the same proportions (pitch 973 x 1430 px, goals 280 px wide and 69 px deep).
 */
export const footballPitchWidth = 420;
export const footballPitchHeight = 617;
/** Width of each goal mouth, centred. */
export const footballGoalWidth = 121;
/** Depth of both goal boxes; must be larger than the ball. */
export const footballGoalDepth = 30;
export const footballDiscRadius = 21;
/** Billiard balls have the same radius: a ball in the table's corner must still reach its pocket. */
export const footballBallRadius = 10;
export const footballPostRadius = 4;
/** Half of the displayed width of a disc's picture. */
export const footballDiscDrawRadius = 19.4;

export const footballDiscMass = 3;
export const footballBallMass = 1;
/** Factor on the impulse that the ball gives to a disc. */
export const footballDiscImpulseScale = 1;

/** Speed of a disc at power 0 and at power 1, units per second. */
export const footballMinShotSpeed = 60;
export const footballMaxShotSpeed = 950;
/** Length of the pull for power 1. */
export const footballMaxPull = 100;

/** Discs that stop inside a goal box are moved out to this distance from the line. */
export const footballEjectMargin = 2;
/** Units per second. */
export const footballEjectSpeed = 160;

/** The x range of both goal mouths. */
export const footballMouthLeft = (footballPitchWidth - footballGoalWidth) / 2;
export const footballMouthRight = (footballPitchWidth + footballGoalWidth) / 2;

export const footballPosts: readonly { x: number; y: number }[] = [
  { x: footballMouthLeft, y: 0 },
  { x: footballMouthRight, y: 0 },
  { x: footballMouthLeft, y: footballPitchHeight },
  { x: footballMouthRight, y: footballPitchHeight },
];

export function isInFootballMouth(x: number): boolean {
  return x > footballMouthLeft && x < footballMouthRight;
}

/** A solid quarter ellipse in a corner of the pitch. */
export interface PitchCorner {
  x: number;
  y: number;
  radiusX: number;
  radiusY: number;
  /** 1 or -1: direction from the corner towards the pitch. */
  inwardX: number;
  inwardY: number;
}

const cornerRadius = 26;
const pitchCorners: readonly PitchCorner[] = [
  { x: 0, y: 0, inwardX: 1, inwardY: 1 },
  { x: footballPitchWidth, y: 0, inwardX: -1, inwardY: 1 },
  { x: 0, y: footballPitchHeight, inwardX: 1, inwardY: -1 },
  { x: footballPitchWidth, y: footballPitchHeight, inwardX: -1, inwardY: -1 },
].map((corner) => ({ ...corner, radiusX: cornerRadius, radiusY: cornerRadius }));

/** Top left, top right, bottom left, bottom right. All pitches have the same corners so far. */
export function getFootballPitchCorners(_pitchItemId: string | null): readonly PitchCorner[] {
  return pitchCorners;
}
