/*
 * Turns the events of a shot into sparks, sounds, camera shake, a ball trail and goal effects.
 * `begin` opens a near-miss tracker, `step` feeds it along with the impacts, and `end` resolves
 * and drops it. `update` advances the running animations by the time passed in, whether or not a
 * shot is under way. Positions arrive in pitch units and are converted with the view handed to
 * each call.
 */
import type { Scene } from 'phaser';
import type { FootballSide } from '#rules/football/football.ts';
import type { FootballImpactEvent } from '#rules/football/impacts.ts';
import { footballBallRadius, footballMaxShotSpeed } from '#rules/football/pitch.ts';
import type { FootballSimState } from '#rules/football/simulation.ts';
import { vectorLength } from '#rules/plane.ts';
import { BallTrail } from '../effects/ballTrail.ts';
import { GoalBurst } from '../effects/goalBurst.ts';
import { ImpactSparks } from '../effects/impactSparks.ts';
import { KickoffShockwave } from '../effects/kickoffShockwave.ts';
import { type PitchView, toCanvas, toCanvasDirection } from '../pitchView.ts';
import type { FootballBodies } from '../shots/bodies.ts';
import {
  createNearMissTracker,
  type NearMissTracker,
  resolveNearMiss,
  trackNearMiss,
} from '../sound/nearMiss.ts';
import { playFootballImpactSounds, playGoalSound, playShotKickSound } from '../sound/shotSounds.ts';
import { depths } from './depths.ts';
import { footballPicture } from './pictures.ts';

/** Closing speed from which two discs shake the picture. */
const shakeImpact = 110;

/** Everything that is seen and heard of a shot besides ball and discs. */
export class ShotEffects {
  readonly #scene: Scene;
  readonly #sparks: ImpactSparks;
  readonly #goalBurst: GoalBurst;
  readonly #shockwave: KickoffShockwave;
  readonly #trail: BallTrail;
  /**
   * Set from `begin` to `end`; outside that span it is null and `step` still handles impacts.
   */
  #nearMiss: NearMissTracker | null = null;

  constructor(scene: Scene, unit: number) {
    this.#scene = scene;
    this.#sparks = new ImpactSparks(
      scene.add.graphics().setDepth(depths.sparks),
      scene.add.graphics().setDepth(depths.embers),
    );
    // The first sparks take a moment, as their shader is compiled: these lie outside the pitch.
    this.#sparks.spawn(-500, -500, 0, -1, 'clack', footballMaxShotSpeed, 1);
    const explosion = footballPicture('FX-effect-Goals/goal-explosion');
    // Loaded before the burst is created. Without the picture this step is skipped, but the burst
    // is made all the same.
    if (explosion) GoalBurst.loadTexture(scene, explosion);
    this.#goalBurst = new GoalBurst(scene, depths.goalBurst);
    this.#shockwave = new KickoffShockwave(scene, depths.shockwave);
    this.#trail = new BallTrail(scene, depths.trail, unit);
  }

  begin(side: FootballSide) {
    // A wave from the last goal may still be running and would go on moving the bodies during the
    // new shot.
    this.#shockwave.stop();
    this.#nearMiss = createNearMissTracker(side);
    playShotKickSound();
  }

  step(view: PitchView, { ball, scoredSide }: FootballSimState, impacts: readonly FootballImpactEvent[]) {
    const kinds = impacts.map(({ kind }) => kind);
    // Comes before the early return, because the tracker also needs the ball's path in steps
    // without an impact.
    if (this.#nearMiss) trackNearMiss(this.#nearMiss, ball, kinds, scoredSide !== null);
    if (impacts.length === 0) return;
    this.#sparks.spawnFromEvents(
      impacts,
      (x, y) => toCanvas(view, { x, y }),
      (x, y) => toCanvasDirection(view, { x, y }),
      view.scale,
    );
    playFootballImpactSounds(impacts);
    // Only the hardest clack counts. The leading 0 covers steps without one, for which `Math.max`
    // would otherwise give -Infinity.
    const clack = Math.max(0, ...impacts.filter(({ kind }) => kind === 'clack').map(({ impact }) => impact));
    if (clack > shakeImpact) {
      // Grows with the impact: a closing speed equal to `footballMaxShotSpeed` gives 0.0026. The
      // cap is reached at about 1.23 times that speed, which two discs moving towards each other
      // can exceed.
      const intensity = Math.min(0.0032, (clack / footballMaxShotSpeed) * 0.0026);
      this.#scene.cameras.main.shake(35, intensity);
    }
  }

  burst(view: PitchView, side: FootballSide) {
    // The burst receives a function for converting positions, bound to the view of this moment.
    this.#goalBurst.spawn(side, (x, y) => toCanvas(view, { x, y }), view.scale);
  }

  end(didScore: boolean) {
    if (this.#nearMiss) resolveNearMiss(this.#nearMiss, didScore);
    // Cleared so that a second call cannot resolve the same shot again.
    this.#nearMiss = null;
  }

  /** A wave from the goal pushes everything away before the next kickoff. */
  celebrate(side: FootballSide, hasKickoff: boolean) {
    playGoalSound();
    // The goal sound is played in either case; without a kickoff to follow, the bodies stay where
    // they are.
    if (hasKickoff) this.#shockwave.start(side);
  }

  /** The bodies take their places again. */
  settle() {
    this.#shockwave.stop();
  }

  /** Also moves the bodies that a shockwave has reached. */
  update(view: PitchView, { ball, discs }: FootballBodies, seconds: number) {
    this.#sparks.update(seconds);
    this.#shockwave.update(seconds, discs, ball, (x, y) => toCanvas(view, { x, y }), view.scale);
    // Read after the shockwave's update, which may have moved the ball, so the trail starts from
    // where it is now.
    const { x, y } = toCanvas(view, ball);
    // The radius is in canvas pixels but the speed in pitch units, so the speed does not change
    // with the canvas's size. Feeding first lets the update below include the newest point.
    this.#trail.feed(x, y, footballBallRadius * view.scaleX, vectorLength(ball.vx, ball.vy));
    this.#trail.update(seconds);
  }
}
