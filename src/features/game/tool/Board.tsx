/*
 * Shows one of two tool pages in a frame that fills the board's area, and reports the board ready
 * when the page has loaded.
 */
import type { BoardProps } from '#board-kit/boardProps.ts';
import { markBoardReady } from '#board-kit/loading/boardLoadStore.ts';

/** The artists' tools are separate pages. */
export function Board({ state }: BoardProps) {
  // Any other game opens the model viewer.
  const isEffectViewer = state.game === 'effect_viewer';
  return (
    <iframe
      src={isEffectViewer ? '/effect-viewer/index.html' : '/model-rig-auto/index.html'}
      title={isEffectViewer ? 'Effect Viewer' : 'Model Viewer'}
      className="absolute inset-0 size-full border-0"
      onLoad={markBoardReady}
    />
  );
}
