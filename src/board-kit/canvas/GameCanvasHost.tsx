import { Core, type Game, type Types } from 'phaser';
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { getRenderDpr } from '#core/settings/graphics.ts';
import { settingsStore } from '#core/settings/store.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { isBoardReady, markBoardReady } from '../loading/boardLoadStore.ts';
import { LoadingSign } from '../loading/LoadingSign.tsx';
import { useBoardReadyProbe } from '../loading/useBoardReadyProbe.ts';
import { createGame, destroyGame, resizeGameCanvas } from './gameCanvas.ts';

interface GameCanvasHostProps {
  /** A new object creates a new game, so keep it stable. Pass scenes as classes: each game needs new instances. */
  config: Types.Core.GameConfig;
  className?: string;
  /** Shown when the canvas cannot be created on this device. */
  fallback?: ReactNode;
  /** Key of the scene whose first frames mark the board as ready, for games that wait for their board. */
  readinessSceneKey?: string;
  /** Called with every new Phaser game: pass it the current state. Null means that the last one is gone. */
  onReady: (game: Game | null) => void;
}

const messageOf = (error: unknown) =>
  error instanceof Error ? error.message : 'the 2D framework failed to mount';

/**
 * Mounts the Phaser game of a 2D board, at the resolution of the graphics quality. The canvas appears with the scene's
 * first frame.
 */
export function GameCanvasHost({
  config,
  className,
  fallback,
  readinessSceneKey,
  onReady,
}: GameCanvasHostProps) {
  const container = useRef<HTMLDivElement>(null);
  const [failure, setFailure] = useState<string | null>(null);
  const [isDrawn, setIsDrawn] = useState(false);
  const factor = useStore(settingsStore, ({ graphicsQuality }) => getRenderDpr(graphicsQuality));
  const report = useBoardReadyProbe(readinessSceneKey !== undefined);
  const tellReady = useEffectEvent(onReady);

  useEffect(() => {
    const element = container.current;
    if (!element) return;
    let game: Game | null = null;
    let resizes: ResizeObserver | null = null;

    const reportFrame = () => {
      if (!game || !readinessSceneKey || isBoardReady()) return;
      const { graphicsQuality } = settingsStore.getState();
      const isCurrent = getRenderDpr(graphicsQuality) === factor;
      if (isCurrent && game.scene.isActive(readinessSceneKey)) report(graphicsQuality);
    };

    const showFirstFrame = () => {
      // A scene becomes active once its textures have loaded.
      if (!game || game.scene.getScenes(true).length === 0) return;
      game.events.off(Core.Events.POST_RENDER, showFirstFrame);
      setIsDrawn(true);
    };

    const mount = () => {
      try {
        const created = createGame(config, element, factor);
        game = created;
        resizeGameCanvas(created, element, factor);
        resizes = new ResizeObserver(() => resizeGameCanvas(created, element, factor));
        resizes.observe(element);
        created.events.on(Core.Events.POST_RENDER, showFirstFrame);
        if (readinessSceneKey) created.events.on(Core.Events.POST_RENDER, reportFrame);
        setFailure(null);
        tellReady(created);
      } catch (error) {
        if (readinessSceneKey) markBoardReady();
        setFailure(messageOf(error));
      }
    };

    // The container has its final size two frames later.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(mount);
    });
    return () => {
      cancelAnimationFrame(frame);
      resizes?.disconnect();
      const ended = game;
      if (!ended) return;
      setIsDrawn(false);
      tellReady(null);
      // The board's own effects, which follow at once, may still pass it a state.
      queueMicrotask(() => destroyGame(ended));
    };
  }, [config, factor, readinessSceneKey, report]);

  return (
    <>
      <div
        ref={container}
        hidden={failure !== null}
        data-drawn={isDrawn || undefined}
        className={joinClasses(
          'relative not-data-drawn:invisible [&>canvas]:absolute [&>canvas]:inset-0 [&>canvas]:size-full',
          className,
        )}
      />
      {/* The match page itself covers a board that reports its frames. */}
      {!isDrawn && failure === null && !readinessSceneKey && <LoadingSign />}
      {failure !== null &&
        (fallback ?? <div className={className}>{`Unable to load game board: ${failure}`}</div>)}
    </>
  );
}
