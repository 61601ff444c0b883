import { useEffect } from 'react';
import { currentDocument, editorStore } from './document/editor.ts';
import { useEditor } from './useEditor.ts';

/** Advances the time while the effect plays, and starts again at its end. */
export function usePlayback() {
  const playing = useEditor((state) => state.playing);
  useEffect(() => {
    if (!playing) return;
    const start = performance.now() - editorStore.getState().ms;
    let frame = 0;
    const advance = (now: number) => {
      const state = editorStore.getState();
      if (!state.playing) return;
      // The first frame's timestamp can lie before the start.
      const elapsed = Math.max(0, now - start);
      editorStore.setState({ ms: Math.floor(elapsed % currentDocument(state).durationMs) });
      frame = requestAnimationFrame(advance);
    };
    frame = requestAnimationFrame(advance);
    return () => cancelAnimationFrame(frame);
  }, [playing]);
}
