/*
 * Switches between a Phaser board and a Three.js board to exercise board loading, graphics
 * quality, sound and input. A button resets the quality and the load state and then mounts a
 * board; the page prints the current quality and whether the load store counts the board as ready.
 * Both boards can be slowed down through a URL parameter, and the flat one announces presses as
 * `board-press` events on `window`. Leaving a board or switching to the other one stops the
 * looping sound.
 */
import { Canvas, useFrame } from '@react-three/fiber';
import { AUTO, type Input, Scene, type Types } from 'phaser';
import { useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { GameCanvasHost } from '#board-kit/canvas/GameCanvasHost.tsx';
import { getSceneUiDpr } from '#board-kit/canvas/gameCanvas.ts';
import {
  beginBoardLoad,
  beginGraphicsProbe,
  boardLoadStore,
  isBoardReady,
} from '#board-kit/loading/boardLoadStore.ts';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { SceneReadySignal } from '#board-kit/loading/SceneReadySignal.tsx';
import { ensureGameAudioContext } from '#core/audio/gameAudio.ts';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import { settingsStore } from '#core/settings/store.ts';
import { getMediaBase } from '#media/mediaBase.ts';
import { playSoundBuffer } from '#media/soundPlayback.ts';
import { DropdownMenu } from '#ui/dialogs/DropdownMenu.tsx';

/**
 * The model and the ready signal both use this URL, so the signal refers to the very file that the
 * board loads.
 */
const modelKey = `${getMediaBase()}/test-model.glb`;

/** Simulates a frame on a device that is too slow for the quality. */
function strain() {
  // Without `slow` in the query, frames are left at their normal cost.
  if (!new URLSearchParams(location.search).has('slow')) return;
  // The empty loop blocks the main thread for 70 ms, which keeps the rate below about 14 frames
  // per second (1000 / 70 ≈ 14.3).
  const end = performance.now() + 70;
  while (performance.now() < end);
}

/** Reports where presses on the 2D board begin and end, in page pixels. */
function reportPresses(scene: Scene) {
  // Dividing by this factor undoes the scaling of the scene's coordinates: with a factor of 2, a
  // press at 180,90 is reported as 90,45.
  const factor = getSceneUiDpr(scene);
  // Allows a second finger.
  scene.input.addPointer();
  // `slice(7)` cuts off the word `pointer`, so a detail reads like `down 90,45` or `up 90,45`.
  for (const event of ['pointerdown', 'pointerup']) {
    scene.input.on(event, ({ x, y }: Input.Pointer) => {
      const detail = `${event.slice(7)} ${Math.round(x / factor)},${Math.round(y / factor)}`;
      window.dispatchEvent(new CustomEvent('board-press', { detail }));
    });
  }
}

class FlatScene extends Scene {
  constructor() {
    // The host's `readinessSceneKey` has to be this same key.
    super('flat-scene');
  }

  create() {
    const factor = getSceneUiDpr(this);
    // Position and radii are multiplied by the factor that `reportPresses` divides by, so a press
    // on the centre of the star is reported as 90,90 at any factor.
    const star = this.add.star(90 * factor, 90 * factor, 5, 20 * factor, 50 * factor, 0xf5b820);
    this.tweens.add({ targets: star, angle: 360, duration: 2000, repeat: -1 });
    // The listener is on the scene's input and not on the star, so a press anywhere on the board
    // recolours it.
    this.input.on('pointerdown', () => star.setFillStyle(0xe23d2e));
    reportPresses(this);
  }

  override update() {
    strain();
  }
}

const flatConfig: Types.Core.GameConfig = {
  type: AUTO,
  transparent: true,
  scene: [FlatScene],
};

function Model() {
  const { scene } = useMediaGltf(modelKey);
  useFrame((_, seconds) => {
    strain();
    // Adding the elapsed seconds turns the model by one radian per second at any frame rate, so a
    // strained frame makes a bigger step instead of slowing the turn.
    scene.rotation.y += seconds;
  });
  return <primitive object={scene} />;
}

function SolidBoard() {
  const quality = useStore(settingsStore, ({ graphicsQuality }) => graphicsQuality);
  // The ref is never filled here, so the ready signal gets one that holds null.
  const prepareEffects = useRef(null);
  return (
    <Canvas dpr={getGraphicsProfile(quality).dpr}>
      <ambientLight intensity={2} />
      <Model />
      <SceneReadySignal modelUrls={[modelKey]} quality={quality} prepareEffects={prepareEffects} />
    </Canvas>
  );
}

/** A 2D and a 3D board, with a sound that loops while they are shown. */
export function BoardsScene() {
  const [board, setBoard] = useState<'flat' | 'solid' | null>(null);
  /** Whether a board is ready only when its frame rate is known, as at the start of a match. */
  const [isMeasured, setMeasured] = useState(true);
  const quality = useStore(settingsStore, ({ graphicsQuality }) => graphicsQuality);
  const isReady = useStore(boardLoadStore, isBoardReady);

  useEffect(() => {
    // With no board shown this is null, and the effect ends without starting a sound.
    const context = board && ensureGameAudioContext();
    if (!context) return;
    // New buffers are filled with zeros, so this is silence: 800 frames at 8000 per second last
    // 0.1 seconds.
    const silence = context.createBuffer(1, 800, 8000);
    // The sound's `stop` becomes the effect's cleanup. React runs it before the effect for the
    // next board and on unmount, so loops do not pile up.
    return playSoundBuffer(context, silence, 0.1, true).stop;
  }, [board]);

  const show = (next: 'flat' | 'solid') => {
    // The setting goes to `auto` before an automatic quality is applied, so each press asks for
    // the same starting point, whatever the previous board ended with.
    settingsStore.getState().setGraphicsQuality('auto');
    settingsStore.getState().applyAutoGraphicsQuality('high');
    // The load state is reset before the board mounts, so that what the new board reports counts
    // for this load and not for the last one.
    beginBoardLoad();
    if (isMeasured) beginGraphicsProbe();
    // React keeps a board that is already shown, so a fresh mount of the same one needs `none` in
    // between.
    setBoard(next);
  };
  return (
    <main className="min-h-dvh space-y-4 bg-[#8fcf7e] p-4">
      <div className="flex gap-4">
        <button type="button" onClick={() => show('flat')}>
          flat
        </button>
        <button type="button" onClick={() => show('solid')}>
          solid
        </button>
        <button type="button" onClick={() => setBoard(null)}>
          none
        </button>
        <label>
          <input
            type="checkbox"
            checked={isMeasured}
            onChange={({ target }) => setMeasured(target.checked)}
          />
          measure
        </label>
        <DropdownMenu trigger={<button type="button">menu</button>} items={[]} />
      </div>
      <output>{`${quality} ${isReady ? 'ready' : 'loading'}`}</output>
      <div className="size-60">
        {board === 'flat' && (
          <GameCanvasHost
            config={flatConfig}
            className="size-full"
            readinessSceneKey="flat-scene"
            onReady={() => {}}
          />
        )}
        {board === 'solid' && <SolidBoard />}
      </div>
    </main>
  );
}
