import type { FootballSide } from '#rules/football/football.ts';
import type { DiscSpinListener, FootballImpactEvent } from '#rules/football/impacts.ts';
import { footballPitchHeight, isInFootballMouth } from '#rules/football/pitch.ts';
import {
  createFootballShot,
  type FootballShot,
  type FootballSimState,
  footballFixedStep,
  stepFootballSim,
} from '#rules/football/simulation.ts';
import { bodiesBetween, copyBodies, type FootballBodies } from './bodies.ts';

/** What is seen and heard of a shot besides the moving bodies. */
export interface ShotStage {
  /** A shot of this side starts. */
  begin(side: FootballSide): void;
  /** Called for each step of the simulation with its impacts. */
  step(sim: FootballSimState, impacts: readonly FootballImpactEvent[]): void;
  spin: DiscSpinListener;
  /** The ball has reached the goal that this side attacks. It may still come back from there. */
  burst(side: FootballSide): void;
  /** Everything stands still again. */
  end(didScore: boolean): void;
}

/** Longest frame in seconds: on a device that stalls, the shot is slower instead of jumping. */
const longestFrame = 0.05;

function goalMouthCrossing({ ball }: FootballBodies): FootballSide | null {
  if (!isInFootballMouth(ball.x)) return null;
  if (ball.y < 0) return 'home';
  return ball.y > footballPitchHeight ? 'away' : null;
}

/** One shot, simulated in the same steps as on the server. */
export class ShotReplay {
  readonly sim: FootballSimState;
  /** Goals at a kickoff do not count, so they are not celebrated. */
  readonly isCelebrated: boolean;
  readonly #stage: ShotStage;
  /** Positions before the last step. */
  #before: FootballBodies;
  /** Seconds that have passed but are not simulated yet. */
  #rest = 0;
  #hasBurst = false;

  private constructor(sim: FootballSimState, isCelebrated: boolean, stage: ShotStage) {
    this.sim = sim;
    this.isCelebrated = isCelebrated;
    this.#stage = stage;
    this.#before = copyBodies(sim);
  }

  /** Null when the shot is impossible. */
  static start(
    { discs, ball }: FootballBodies,
    shot: FootballShot,
    pitchItemId: string | null,
    isCelebrated: boolean,
    stage: ShotStage,
  ): ShotReplay | null {
    const sim = createFootballShot(discs, ball, shot, pitchItemId);
    if (!sim) return null;
    stage.begin(shot.side);
    return new ShotReplay(sim, isCelebrated, stage);
  }

  get isDone() {
    return this.sim.done;
  }

  /** The side whose goal is celebrated. */
  get celebratedSide(): FootballSide | null {
    return this.isCelebrated ? this.sim.scoredSide : null;
  }

  /** Returns the positions to draw. */
  advance(seconds: number): FootballBodies {
    const { sim } = this;
    this.#rest += Math.min(seconds, longestFrame);
    while (this.#rest >= footballFixedStep && !sim.done) {
      this.#rest -= footballFixedStep;
      this.#step();
    }
    // Frames and steps are not in time with each other: without positions in between the movement would stutter.
    return sim.done ? copyBodies(sim) : bodiesBetween(this.#before, sim, this.#rest / footballFixedStep);
  }

  #step() {
    const { sim } = this;
    const stage = this.#stage;
    this.#before = copyBodies(sim);
    stepFootballSim(sim, stage.spin);
    const impacts = sim.sfx;
    sim.sfx = [];
    stage.step(sim, impacts);
    const reached = this.isCelebrated && !this.#hasBurst ? (sim.scoredSide ?? goalMouthCrossing(sim)) : null;
    if (reached) {
      this.#hasBurst = true;
      stage.burst(reached);
    }
    if (sim.done) stage.end(sim.scoredSide !== null);
  }
}
