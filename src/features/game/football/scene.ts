import { AUTO, type Game, Scale, Scene, type Types } from 'phaser';
import { type FootballSceneData, Pitch } from './pitch.ts';

export const footballSceneKey = 'football-scene';

/** Seconds. A device that stalls continues where it was. */
const longestFrame = 0.05;

export class FootballScene extends Scene {
  #data: FootballSceneData | null = null;
  #pitch: Pitch | null = null;

  constructor() {
    super(footballSceneKey);
  }

  /** Phaser creates the scene asynchronously after the game. */
  init(data: Partial<FootballSceneData>) {
    const { callbacks, state, viewerId = null } = data;
    if (callbacks && state) this.#data = { callbacks, state, viewerId };
  }

  create() {
    this.scale.on(Scale.Events.RESIZE, () => this.#pitch?.resize());
    // With its game a scene is destroyed without a shutdown.
    this.events.once('destroy', () => this.#pitch?.destroy());
    if (this.#data) this.#pitch = new Pitch(this, this.#data);
  }

  override update(_time: number, delta: number) {
    this.#pitch?.update(Math.min(delta / 1000, longestFrame));
  }

  syncFromBoard(data: FootballSceneData) {
    this.#data = data;
    if (this.#pitch) this.#pitch.push(data);
    else if (this.sys.isActive()) this.#pitch = new Pitch(this, data);
  }
}

/** Size and scaling are set by the canvas host. */
export const createFootballGameConfig = (): Types.Core.GameConfig => ({
  type: AUTO,
  // The pitch is behind the canvas.
  transparent: true,
  scene: [FootballScene],
  // All edges are smooth in their textures; antialiasing the whole canvas would be slower than all drawing. With one
  // texture at a time, the shader need not choose between them for every pixel, which takes half of the time.
  render: { antialias: true, antialiasGL: false, maxTextures: 1 },
  // The scene follows the fingers itself, also outside the canvas.
  input: { mouse: false, touch: false },
});

export function syncFootballScene(game: Game, data: FootballSceneData) {
  const scene = game.scene.getScene(footballSceneKey);
  if (scene instanceof FootballScene) scene.syncFromBoard(data);
  else game.scene.start(footballSceneKey, data);
}
