/*
 * Joins the parts of the football scene: the playback decides where discs and ball are, the
 * drawing classes show them, and the aim turns a pull into a shot. States from the board enter
 * through push, frames through update, and shots and summaries leave through the callbacks. The
 * parts share one table object that holds the scene, the playback and the current view. The view
 * in it is replaced on each resize, so the parts must read it from the table and not keep it.
 */
import type { Scene } from 'phaser';
import { getSceneUiDpr } from '#board-kit/canvas/gameCanvas.ts';
import type { FootballShotInput, FootballState } from '#rules/football/football.ts';
import type { UserId } from '#rules/records/ids.ts';
import { Aim } from './aim/aim.ts';
import { Ball } from './drawing/ball.ts';
import { Discs } from './drawing/discs.ts';
import { Ground } from './drawing/ground.ts';
import { Marks } from './drawing/marks.ts';
import { ShotCamera } from './drawing/shotCamera.ts';
import { ShotEffects } from './drawing/shotEffects.ts';
import { createPitchView, toCanvas, toPitch } from './pitchView.ts';
import { type FootballGoalFlash, ShotPlayback } from './shots/playback.ts';
import { playWhistleEnd, playWhistleStart } from './sound/shotSounds.ts';
import { type FootballTable, isMyTurn } from './table.ts';

/** What the board shows around the pitch. */
export interface FootballUiSummary {
  /** Of the current pull, 0 to 1. */
  power: number;
  dragging: boolean;
  /** A shot is being shown or has not been answered. */
  busy: boolean;
  /**
   * Null while no goal or foul is being announced.
   */
  goalFlash: FootballGoalFlash | null;
  myGoals: number;
  oppGoals: number;
  /**
   * False while a shot is busy, even if the state still names the viewer.
   */
  isMyTurn: boolean;
}

export interface FootballSceneCallbacks {
  onShoot(shot: FootballShotInput): void;
  /**
   * Called when the summary's content differs from the last one, not on each frame.
   */
  onUiChange(summary: FootballUiSummary): void;
  /** False while something covers the pitch or the match is paused. */
  isInputEnabled(): boolean;
  isPaused(): boolean;
}

export interface FootballSceneData {
  state: FootballState;
  viewerId: UserId | null;
  callbacks: FootballSceneCallbacks;
}

/** Draws the pitch, shows shots and lets the viewer shoot. */
export class Pitch {
  readonly #scene: Scene;
  #callbacks: FootballSceneCallbacks;
  /**
   * The last reported summary as JSON, for comparing by content.
   */
  #summary = '';
  /** The camera follows the ball from the first touch on. */
  #isBallHit = false;
  readonly #ground: Ground;
  readonly #effects: ShotEffects;
  readonly #table: FootballTable;
  readonly #discs: Discs;
  readonly #ball: Ball;
  readonly #aim: Aim;
  readonly #marks: Marks;
  readonly #camera: ShotCamera;

  /**
   * The order matters. The playback's callbacks capture the effects, discs and ball need the
   * table, and the marks need the aim. The view of 360 by 640 is a placeholder until push, which
   * comes last because it already reports and so reads the aim.
   */
  constructor(scene: Scene, data: FootballSceneData) {
    this.#scene = scene;
    this.#callbacks = data.callbacks;
    this.#ground = new Ground(scene);
    this.#effects = new ShotEffects(scene, getSceneUiDpr(scene));
    this.#table = { scene, view: createPitchView(360, 640, 1), playback: this.#createPlayback() };
    this.#discs = new Discs(this.#table);
    this.#ball = new Ball(this.#table);
    this.#aim = this.#createAim();
    this.#marks = new Marks(this.#table, this.#aim);
    this.#camera = new ShotCamera(scene.cameras.main);
    this.push(data);
  }

  push({ callbacks, state, viewerId }: FootballSceneData) {
    const { playback } = this.#table;
    this.#callbacks = callbacks;
    // Set before the state is pushed, so that the state is taken with the right viewer.
    playback.viewerId = viewerId;
    // On a hidden page a new shot is not replayed; its result is taken directly.
    playback.push(state, !document.hidden);
    this.#ground.setItem(state.pitchItemId);
    // Needed on each push: the item can bring another layout, and the viewer's side decides
    // whether the pitch is turned.
    this.resize();
    this.#report();
  }

  resize() {
    const { height, width } = this.#scene.scale;
    const isTurned = this.#table.playback.mySide === 'away';
    const view = createPitchView(width, height, getSceneUiDpr(this.#scene), isTurned, this.#ground.layout);
    this.#table.view = view;
    this.#ground.place(view);
  }

  update(seconds: number) {
    const canShoot = this.#canShoot;
    // Stands before the pause check, so a pull is also dropped when the match is paused in the
    // middle of it.
    if (!canShoot) this.#aim.cancel();
    if (this.#callbacks.isPaused()) return;
    const { playback, view } = this.#table;
    // Comes before all drawing, so that effects, discs, ball and camera show the same moment.
    playback.advance(seconds);
    this.#effects.update(view, playback.bodies, seconds);
    this.#discs.draw(seconds);
    this.#ball.draw();
    this.#marks.draw(canShoot);
    const isFollowed = this.#isBallHit && playback.isMoving;
    // Null leaves the camera without a target: before the ball is touched and after everything has
    // come to rest.
    this.#camera.update(view, isFollowed ? toCanvas(view, playback.bodies.ball) : null, seconds);
    this.#ground.follow(view);
    // A turn begins at a certain time, without a new state.
    this.#report();
  }

  destroy() {
    this.#table.playback.stop();
    this.#aim.destroy();
    this.#ground.destroy();
  }

  /**
   * A shot that is shown or unanswered blocks the next one, so two shots cannot be sent in one
   * turn.
   */
  get #canShoot() {
    const { isBusy, state, viewerId } = this.#table.playback;
    return !isBusy && isMyTurn(state, viewerId) && this.#callbacks.isInputEnabled();
  }

  #createPlayback() {
    const effects = this.#effects;
    return new ShotPlayback({
      begin: (side) => {
        this.#isBallHit = false;
        this.#discs.stopSpins();
        this.#camera.reset();
        effects.begin(side);
      },
      step: (sim, impacts) => {
        // Stays true until the next shot begins, so later steps without a touch keep the camera on
        // the ball.
        if (sim.shotTouched || impacts.some(({ kind }) => kind === 'kick')) this.#isBallHit = true;
        effects.step(this.#table.view, sim, impacts);
      },
      spin: (discId, change) => this.#discs.spin(discId, change),
      burst: (side) => effects.burst(this.#table.view, side),
      end: (didScore) => effects.end(didScore),
      celebrate: (side, hasKickoff) => effects.celebrate(side, hasKickoff),
      settle: () => effects.settle(),
      whistle: (moment) => (moment === 'end' ? playWhistleEnd() : playWhistleStart()),
      changed: () => this.#report(),
    });
  }

  #createAim() {
    const table = this.#table;
    const { cameras, game } = this.#scene;
    return new Aim({
      canvas: game.canvas,
      // A function and not a value, as resize replaces the view.
      view: () => table.view,
      isLocked: () => !this.#canShoot,
      ownDiscs: () => table.playback.bodies.discs.filter(({ side }) => side === table.playback.mySide),
      // The camera may be zoomed or moved, so a canvas point first becomes a world point and then
      // one in pitch units.
      pitchPoint: ({ x, y }) => toPitch(table.view, cameras.main.getWorldPoint(x, y)),
      changed: () => this.#report(),
      shoot: (shot) => {
        this.#callbacks.onShoot(shot);
        // The shot is shown at once, without waiting for an answer. The playback stays busy until
        // a state confirms or replaces it.
        table.playback.shoot(shot);
      },
    });
  }

  /** Tells the board what has changed. */
  #report() {
    const { goalFlash, isBusy, mySide, state, viewerId } = this.#table.playback;
    if (!state) return;
    const summary: FootballUiSummary = {
      power: this.#aim.power,
      dragging: this.#aim.pull !== null,
      busy: isBusy,
      goalFlash,
      myGoals: state.goals[mySide],
      oppGoals: state.goals[mySide === 'home' ? 'away' : 'home'],
      isMyTurn: !isBusy && isMyTurn(state, viewerId),
    };
    // update reports on each frame; without this comparison the board would be told of the same
    // summary each time.
    const text = JSON.stringify(summary);
    if (text === this.#summary) return;
    // Stored before the callback, so that a report made from within it finds nothing new.
    this.#summary = text;
    this.#callbacks.onUiChange(summary);
  }
}
