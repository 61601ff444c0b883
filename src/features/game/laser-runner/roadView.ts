import { damp } from '#board-kit/damping.ts';
import { trackWidth } from '#rules/laser-runner/course.ts';

const half = trackWidth / 2;
/** Narrower tracks would push their runners into each other. */
const narrowest = 0.35;

/** On a narrow screen the other tracks are drawn narrower than the watched one, so that the rivals are seen running. */
export class RoadView {
  /** The middle of the watched track; null before the first runner is watched. */
  centre: number | null = null;
  /** Width of the other tracks, as a part of the real one. */
  narrowing = 1;

  /** `halfWidth` is what the screen shows beside the runner, in units. */
  fit(halfWidth: number) {
    this.narrowing = Math.min(1, Math.max(narrowest, (halfWidth - half) / trackWidth));
  }

  follow(centre: number, seconds: number) {
    this.centre = this.centre === null ? centre : damp(this.centre, centre, 9, seconds);
  }

  /** Where a point of the road is drawn. */
  placeOf(x: number): number {
    const centre = this.centre ?? 0;
    const beside = Math.abs(x - centre) - half;
    return beside <= 0 ? x : centre + Math.sign(x - centre) * (half + beside * this.narrowing);
  }

  /** How wide things at this point are drawn. */
  widthAt(x: number): number {
    return Math.abs(x - (this.centre ?? 0)) <= half ? 1 : this.narrowing;
  }
}
