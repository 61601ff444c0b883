import { useMemo } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { drawnHandle } from '../store/canvasElements.ts';
import { flowEditorStore } from '../store/flowEditorStore.ts';

/** The nodes of the active board, and the edges between them. */
export function useBoardGraph() {
  const nodes = useStore(
    flowEditorStore,
    useShallow(({ nodes, activeBoard }) => nodes.filter(({ boardId }) => boardId === activeBoard)),
  );
  // Stays the same while nodes only move, so that the edges do too.
  const ids = useStore(
    flowEditorStore,
    useShallow(({ nodes, activeBoard }) =>
      nodes.flatMap(({ id, boardId }) => (boardId === activeBoard ? [id] : [])),
    ),
  );
  const allEdges = useStore(flowEditorStore, ({ edges }) => edges);
  const edges = useMemo(() => {
    const shown = new Set(ids);
    return allEdges
      .filter(({ source, target }) => shown.has(source) && shown.has(target))
      .map((edge) =>
        edge.sourceHandle === drawnHandle(edge) ? edge : { ...edge, sourceHandle: drawnHandle(edge) },
      );
  }, [ids, allEdges]);
  return { nodes, edges };
}
