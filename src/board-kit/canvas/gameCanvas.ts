import { AUTO, CANVAS, Core, Game, Scale, type Scene, type Types, WEBGL } from 'phaser';
import { ignoreOutsidePresses } from './canvasPresses.ts';

/** Key in Phaser's registry for the canvas pixels per CSS pixel. */
const uiDprRegistryKey = 'nuvaroUiDpr';

/** Canvas pixels per CSS pixel: scenes scale their texts and controls by it. */
export function getSceneUiDpr(scene: Scene): number {
  const factor: unknown = scene.game.registry.get(uiDprRegistryKey);
  return typeof factor === 'number' && factor > 0 ? factor : 1;
}

const canvasLength = (length: number, factor: number) => Math.max(1, Math.round(length * factor));

export function resizeGameCanvas(game: Game, container: HTMLElement, factor: number) {
  const { clientWidth, clientHeight } = container;
  // The container has no usable size during layout and while it is hidden.
  if (clientWidth < 2 || clientHeight < 2) return;
  game.scale.resize(canvasLength(clientWidth, factor), canvasLength(clientHeight, factor));
}

const inputOf = ({ input }: Types.Core.GameConfig) => (typeof input === 'object' ? input : {});

function buildGame(
  config: Types.Core.GameConfig,
  container: HTMLElement,
  factor: number,
  type: Types.Core.GameConfig['type'],
): Game {
  const width = canvasLength(container.clientWidth, factor);
  const height = canvasLength(container.clientHeight, factor);
  const canvas = document.createElement('canvas');
  ignoreOutsidePresses(canvas);
  return new Game({
    banner: false,
    ...config,
    type,
    // By default Phaser also handles presses on elements above the canvas.
    input: config.input !== false && { ...inputOf(config), windowEvents: false },
    // A canvas of our own is released with the game; Phaser would keep its own one, with its graphics memory, for
    // reuse.
    canvas,
    // Boards play their sounds through the app's own audio.
    audio: { noAudio: true },
    parent: container,
    width,
    height,
    scale: { mode: Scale.NONE, zoom: 1, autoCenter: Scale.NO_CENTER, width, height },
  });
}

/** Creates a Phaser game whose canvas is scaled by CSS to fill the container. */
export function createGame(config: Types.Core.GameConfig, container: HTMLElement, factor: number): Game {
  const build = (type: Types.Core.GameConfig['type']) => buildGame(config, container, factor, type);
  let game: Game;
  if (config.type === undefined || config.type === AUTO) {
    try {
      game = build(WEBGL);
    } catch {
      game = build(CANVAS);
    }
  } else {
    game = build(config.type);
  }
  game.registry.set(uiDprRegistryKey, factor);
  return game;
}

const touchEvents = [
  'touchstart',
  'touchmove',
  'touchend',
  'touchcancel',
  'mousedown',
  'mousemove',
  'mouseup',
];
/** Frames that Phaser may need to show the last change. */
const lastFrames = 10;

/**
 * Draws no frames while nothing moves, as a board that stands still would use as much battery as a moving one. Touches,
 * new sizes and a restored graphics context wake the game; call the returned function before any other change.
 */
export function restWhileStill(game: Game, isMoving: () => boolean): () => void {
  let stillFrames = 0;
  const wake = () => {
    stillFrames = 0;
    game.loop.wake(true);
  };
  game.events.on(Core.Events.POST_RENDER, () => {
    stillFrames = isMoving() ? 0 : stillFrames + 1;
    if (stillFrames >= lastFrames) game.loop.sleep();
  });
  for (const type of touchEvents) game.canvas.addEventListener(type, wake, { capture: true, passive: true });
  game.scale.on(Scale.Events.RESIZE, wake);
  game.canvas.addEventListener('webglcontextrestored', wake);
  return wake;
}

/** Phaser destroys the game in the next frame. The graphics context is released at once, as phones allow only a few. */
export function destroyGame(game: Game) {
  const graphics = 'gl' in game.renderer ? game.renderer.gl : null;
  game.events.once('destroy', () =>
    queueMicrotask(() => graphics?.getExtension('WEBGL_lose_context')?.loseContext()),
  );
  game.destroy(true);
  if (game.isRunning) game.loop.wake();
}
