/** A finger that pulls the cue back. */
export interface Pull {
  pointerId: number;
  /** Client position at which the finger touched the table. */
  startX: number;
  startY: number;
  /** Table units in a CSS pixel. */
  scale: number;
  /** From the finger back to its start, in table units: the shot points away from the pull. */
  dx: number;
  dy: number;
  /** The sound of the cue was played. */
  isHeard: boolean;
}

/** A shorter pull is no shot. In table units. */
export const shortestPull = 4;

export const startPull = (touch: Pick<Pull, 'pointerId' | 'startX' | 'startY' | 'scale'>): Pull => ({
  ...touch,
  dx: 0,
  dy: 0,
  isHeard: false,
});

export const movePull = (pull: Pull, clientX: number, clientY: number): Pull => ({
  ...pull,
  dx: (pull.startX - clientX) * pull.scale,
  dy: (pull.startY - clientY) * pull.scale,
});

/** Direction of the shot in radians, and length of the pull in table units. */
export const measurePull = ({ dx, dy }: Pull) => ({
  angle: Math.atan2(dy, dx),
  distance: Math.hypot(dx, dy),
});
