import { AUTO, type Game, type GameObjects, Scale, Scene, type Types } from 'phaser';
import { footballPitchLayout } from '#cosmetics/footballArt.ts';
import { getSceneUiDpr } from '#runtime/board/canvas/gameCanvas.ts';
import type { FootballShotInput, FootballState } from '#runtime/rules/football/football.ts';
import { Aim } from './aim.ts';
import { Ball } from './ball.ts';
import { depths } from './depths.ts';
import { Discs } from './discs.ts';
import { Marks } from './marks.ts';
import { addPicture, addPitch, footballPicture } from './pictures.ts';
import { createPitchView, goalBox, toCanvas, toPitch } from './pitchView.ts';
import { type FootballGoalFlash, ShotPlayback } from './playback.ts';
import { ShotCamera } from './shotCamera.ts';
import { type FootballTable, isMyTurn } from './table.ts';

export const footballSceneKey = 'football-scene';
export const footballGrassColor = '#1a6b2e';

/** What the board shows around the pitch. */
export interface FootballUiSummary {
  /** Of the current pull, 0 to 1. */
  power: number;
  dragging: boolean;
  /** A shot is being shown or has not been answered. */
  busy: boolean;
  goalFlash: FootballGoalFlash | null;
  myGoals: number;
  oppGoals: number;
  isMyTurn: boolean;
}

export interface FootballSceneCallbacks {
  onShoot(shot: FootballShotInput): void;
  onUiChange(summary: FootballUiSummary): void;
  /** False while something covers the pitch or the match is paused. */
  isInputEnabled(): boolean;
  isPaused(): boolean;
}

interface SceneData {
  state: FootballState;
  /** UUID. */
  viewerId: string | null;
  callbacks: FootballSceneCallbacks;
}

const silent: FootballSceneCallbacks = {
  onShoot: () => {},
  onUiChange: () => {},
  isInputEnabled: () => false,
  isPaused: () => false,
};

/** Draws the pitch, shows shots and lets the viewer shoot. */
export class FootballScene extends Scene {
  #callbacks = silent;
  #summary = '';
  readonly #table: FootballTable = {
    scene: this,
    view: createPitchView(360, 640, 1),
    playback: new ShotPlayback({
      begin: () => this.#beginShot(),
      step: (sim, impacts) => {
        if (sim.shotTouched || impacts.some(({ kind }) => kind === 'kick')) this.#isBallHit = true;
      },
      spin: (discId, change) => this.#discs?.spin(discId, change),
      burst: () => {},
      end: () => {},
      whistle: () => {},
      celebrate: () => {},
      settle: () => {},
      changed: () => this.#report(),
    }),
  };
  /** The camera follows the ball from the first touch on. */
  #isBallHit = false;
  #pitch: GameObjects.Image | null = null;
  #pitchItemId: string | null = null;
  #goals: { end: 'top' | 'bottom'; image: GameObjects.Image }[] = [];
  #discs: Discs | null = null;
  #ball: Ball | null = null;
  #marks: Marks | null = null;
  #aim: Aim | null = null;
  #camera: ShotCamera | null = null;

  constructor() {
    super(footballSceneKey);
  }

  /** Phaser creates the scene asynchronously after the game. */
  init({ callbacks, state, viewerId }: Partial<SceneData>) {
    if (state && callbacks) this.push({ callbacks, state, viewerId: viewerId ?? null });
  }

  create() {
    const table = this.#table;
    this.cameras.main.setBackgroundColor(footballGrassColor);
    this.#camera = new ShotCamera(this.cameras.main);
    for (const end of ['top', 'bottom'] as const) {
      const key = `football-goal-${end}`;
      if (!addPicture(this, key, footballPicture(`goal-${end}2`))) continue;
      this.#goals.push({ end, image: this.add.image(0, 0, key).setOrigin(0).setDepth(depths.goal) });
    }
    this.#discs = new Discs(table);
    this.#ball = new Ball(table);
    this.#aim = new Aim({
      canvas: this.game.canvas,
      view: () => table.view,
      isLocked: () => !this.#canShoot,
      ownDiscs: () => table.playback.bodies.discs.filter(({ side }) => side === table.playback.mySide),
      pitchPoint: ({ x, y }) => toPitch(table.view, this.cameras.main.getWorldPoint(x, y)),
      changed: () => this.#report(),
      shoot: (shot) => {
        this.#callbacks.onShoot(shot);
        table.playback.shoot(shot);
      },
    });
    this.#marks = new Marks(table, this.#aim);
    this.scale.on(Scale.Events.RESIZE, this.#resize, this);
    this.events.once('shutdown', () => this.#shutDown());
    this.#drawPitch();
  }

  override update(_time: number, delta: number) {
    const { playback, view } = this.#table;
    if (this.#aim?.pull && !this.#canShoot) this.#aim.cancel();
    if (this.#callbacks.isPaused()) return;
    const seconds = Math.min(delta / 1000, 0.05);
    playback.advance(seconds);
    this.#discs?.draw(seconds);
    this.#ball?.draw();
    this.#marks?.draw(this.#canShoot);
    const isFollowed = this.#isBallHit && playback.isMoving;
    this.#camera?.update(view, isFollowed ? toCanvas(view, playback.bodies.ball) : null, seconds);
    // A turn begins at a certain time, without a new state.
    this.#report();
  }

  push({ callbacks, state, viewerId }: SceneData) {
    const { playback } = this.#table;
    this.#callbacks = callbacks;
    playback.viewerId = viewerId;
    playback.push(state, !document.hidden);
    if (this.#pitch) this.#drawPitch();
    this.#report();
  }

  get #canShoot() {
    const { isBusy, state, viewerId } = this.#table.playback;
    return !isBusy && isMyTurn(state, viewerId) && this.#callbacks.isInputEnabled();
  }

  #beginShot() {
    this.#isBallHit = false;
    this.#discs?.stopSpins();
    this.#camera?.reset();
  }

  #drawPitch() {
    const itemId = this.#table.playback.state?.pitchItemId ?? null;
    if (!this.#pitch || itemId !== this.#pitchItemId) {
      this.#pitchItemId = itemId;
      const pitch = addPitch(this, itemId);
      this.#pitch ??= this.add.image(0, 0, '__DEFAULT').setOrigin(0).setDepth(depths.pitch);
      this.#pitch.setTexture(pitch?.key ?? '__DEFAULT');
    }
    this.#resize();
  }

  #resize() {
    const { playback } = this.#table;
    const { height, width } = this.scale;
    const layout = footballPitchLayout(this.#pitchItemId);
    const view = createPitchView(width, height, getSceneUiDpr(this), playback.mySide === 'away', layout);
    this.#table.view = view;
    const { picture } = view;
    this.#pitch?.setPosition(picture.x, picture.y).setDisplaySize(picture.w, picture.h);
    for (const { end, image } of this.#goals) {
      const { h, w, x, y } = goalBox(view, end);
      image.setPosition(x, y).setDisplaySize(w, h);
    }
  }

  #report() {
    const { playback } = this.#table;
    const { goalFlash, isBusy, mySide, state, viewerId } = playback;
    if (!state) return;
    const summary: FootballUiSummary = {
      power: this.#aim?.power ?? 0,
      dragging: Boolean(this.#aim?.pull),
      busy: isBusy,
      goalFlash,
      myGoals: state.goals[mySide],
      oppGoals: state.goals[mySide === 'home' ? 'away' : 'home'],
      isMyTurn: !isBusy && isMyTurn(state, viewerId),
    };
    const text = JSON.stringify(summary);
    if (text === this.#summary) return;
    this.#summary = text;
    this.#callbacks.onUiChange(summary);
  }

  #shutDown() {
    this.scale.off(Scale.Events.RESIZE, this.#resize, this);
    this.#table.playback.stop();
    this.#aim?.destroy();
  }
}

/** Size and scaling are set by the canvas host. */
export const createFootballGameConfig = (): Types.Core.GameConfig => ({
  type: AUTO,
  backgroundColor: footballGrassColor,
  scene: [FootballScene],
  // All edges are smooth in their textures; antialiasing the whole canvas would be slower than all drawing.
  render: { antialias: true, antialiasGL: false },
  // The scene follows the fingers itself, also outside the canvas.
  input: { mouse: false, touch: false },
});

export function syncFootballScene(game: Game, data: SceneData) {
  const scene = game.scene.getScene(footballSceneKey);
  if (scene instanceof FootballScene) scene.push(data);
  else game.scene.start(footballSceneKey, data);
}
