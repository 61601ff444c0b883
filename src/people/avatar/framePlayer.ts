import { strFromU8, unzipSync } from 'fflate';
import lottie, { type AnimationItem } from 'lottie-web/build/player/lottie_light_canvas';
import { fetchMediaBytes } from '#media/assetManager.ts';

/** Size of a rendered frame: the largest avatar at a device pixel ratio of 3. */
export const framePixels = 256;

interface FramePlayer {
  /** Copies the frame into a canvas, repeatedly while it is animated. Returns a function that stops it. */
  show: (canvas: HTMLCanvasElement) => () => void;
}

const players = new Map<string, Promise<FramePlayer>>();

async function readAnimation(assetKey: string): Promise<unknown> {
  const files = unzipSync(new Uint8Array(await fetchMediaBytes(assetKey)));
  const name = Object.keys(files).find((file) => /^a(nimations)?\/.+\.json$/.test(file));
  const bytes = name && files[name];
  if (!bytes) throw new Error(`No animation in ${assetKey}`);
  return JSON.parse(strFromU8(bytes));
}

/** A Lottie player that draws into a canvas outside the document. */
async function loadAnimation(animationData: unknown): Promise<[AnimationItem, HTMLCanvasElement]> {
  const container = document.createElement('div');
  const animation = lottie.loadAnimation({
    container,
    renderer: 'canvas',
    loop: false,
    autoplay: false,
    animationData,
    rendererSettings: { clearCanvas: true, dpr: 1 },
  });
  await new Promise<void>((resolve) => animation.addEventListener('DOMLoaded', () => resolve()));
  const canvas = container.querySelector('canvas');
  if (!canvas) throw new Error('2D canvas unavailable');
  animation.resize(framePixels, framePixels);
  animation.goToAndStop(0, true);
  return [animation, canvas];
}

async function createPlayer(assetKey: string, animated: boolean): Promise<FramePlayer> {
  const [animation, picture] = await loadAnimation(await readAnimation(assetKey));
  const shown = new Set<HTMLCanvasElement>();
  let frame = 0;
  let request = 0;

  const copyTo = (canvas: HTMLCanvasElement) => {
    const target = canvas.getContext('2d');
    target?.clearRect(0, 0, framePixels, framePixels);
    target?.drawImage(picture, 0, 0);
  };
  const play = (now: number) => {
    const next = Math.floor(((now / 1000) * animation.frameRate) % animation.totalFrames);
    if (next !== frame) {
      frame = next;
      animation.goToAndStop(frame, true);
      for (const canvas of shown) copyTo(canvas);
    }
    request = requestAnimationFrame(play);
  };

  return {
    show: (canvas) => {
      copyTo(canvas);
      if (!animated) return () => {};
      shown.add(canvas);
      if (shown.size === 1) request = requestAnimationFrame(play);
      return () => {
        shown.delete(canvas);
        if (shown.size === 0) cancelAnimationFrame(request);
      };
    },
  };
}

/**
 * One shared player for each frame, however many avatars wear it, so that a full lobby costs no more than one avatar.
 */
export function loadFramePlayer(assetKey: string, animated: boolean): Promise<FramePlayer> {
  let player = players.get(assetKey);
  if (!player) {
    player = createPlayer(assetKey, animated);
    players.set(assetKey, player);
    player.catch(() => players.delete(assetKey));
  }
  return player;
}
