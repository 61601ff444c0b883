/*
 * Computes the edits of the flow graph as functions of a snapshot, without touching the store or
 * changing their input. Each returns just the fields that change, and the store merges them as one
 * undo step; null tells it to record nothing. Copying and pasting go through a clipboard whose
 * edges refer to nodes by index, because pasted nodes get new ids. Edges whose source or target is
 * removed go with it, so none is left hanging.
 */
import { createFlowNode, hasInput, nodeOutputs } from '#rules/bot-flow/nodes.ts';
import type { FlowHandle, FlowNode, FlowNodeKind } from '#rules/records/botFlow.ts';
import {
  type CanvasEdge,
  type CanvasNode,
  drawnHandle,
  flowGridSize,
  newFlowId,
  selectedOrCurrentNodes,
  snapToFlowGrid,
  toCanvasEdge,
  toCanvasNode,
} from './canvasElements.ts';
import { mainBoard } from './documents.ts';
import type { FlowClipboard, FlowConnection, FlowEditorFields, FlowSnapshot } from './editorState.ts';

/** What an edit changes; null when there is nothing to do. */
export type FlowEdit = Partial<FlowEditorFields> | null;

/**
 * In the same coordinates as the positions of nodes.
 */
interface Point {
  x: number;
  y: number;
}

/** Keeps the element when its flag is right already, so that its card isn't drawn again. */
const withSelected = <Element extends CanvasNode | CanvasEdge>(element: Element, selected: boolean) =>
  (element.selected ?? false) === selected ? element : { ...element, selected };

/**
 * Selects the listed nodes and the edges that have both ends among them. The first id becomes the
 * current one; an empty list clears the selection.
 */
export function selectNodes({ nodes, edges }: FlowSnapshot, ids: string[]) {
  const listed = new Set(ids);
  return {
    nodes: nodes.map((node) => withSelected(node, listed.has(node.id))),
    edges: edges.map((edge) => withSelected(edge, listed.has(edge.source) && listed.has(edge.target))),
    selectedId: ids[0] ?? null,
  };
}

/** Adds an edge. An output leads to one node, only "random" leads to several. */
function addEdge(edges: CanvasEdge[], source: string, sourceHandle: FlowHandle, target: string) {
  // A second edge from the same output replaces the first: if "a" led to "b" and is now wired to
  // "c", the edge to "b" goes in the same edit.
  const kept =
    sourceHandle === 'random'
      ? edges
      : edges.filter((edge) => edge.source !== source || edge.sourceHandle !== sourceHandle);
  return [...kept, toCanvasEdge({ id: newFlowId('e'), source, sourceHandle, target })];
}

/**
 * Gives null if an end doesn't exist, the target takes no input, the source lacks the output, or
 * the same edge is there already.
 */
export function connect({ nodes, edges }: FlowSnapshot, connection: FlowConnection): FlowEdit {
  const source = nodes.find(({ id }) => id === connection.source);
  const target = nodes.find(({ id }) => id === connection.target);
  if (!source || !target || !hasInput(target.type)) return null;
  const outputs = nodeOutputs(source.type);
  // A connection that names no output uses the first one of the source.
  const handle = connection.sourceHandle ? outputs.find((id) => id === connection.sourceHandle) : outputs[0];
  // Without this, connecting again would add a twin edge for "random", and for other outputs swap
  // the edge for an equal one with a new id, at the cost of an undo step.
  const exists = edges.some(
    (edge) => edge.source === source.id && edge.target === target.id && drawnHandle(edge) === handle,
  );
  return !handle || exists ? null : { edges: addEdge(edges, source.id, handle, target.id) };
}

export function addNode(
  { nodes, edges, activeBoard }: FlowSnapshot,
  kind: FlowNodeKind,
  point: Point,
  from?: { sourceId: string; handle: FlowHandle },
): FlowEdit {
  const node = toCanvasNode(createFlowNode(kind, newFlowId('n'), point), activeBoard);
  const source = from && nodes.find(({ id }) => id === from.sourceId);
  // If the source is gone or the two can't be wired, the node is still added, just without an
  // edge.
  const isWired = source && nodeOutputs(source.type).includes(from.handle) && hasInput(kind);
  return {
    nodes: [...nodes.map((other) => withSelected(other, false)), { ...node, selected: true }],
    edges: isWired ? addEdge(edges, source.id, from.handle, node.id) : edges,
    selectedId: node.id,
    addMenu: null,
  };
}

function withoutElements({ nodes, edges }: FlowSnapshot, nodeIds: Set<string>, edgeIds: Set<string>) {
  return {
    nodes: nodes.filter(({ id }) => !nodeIds.has(id)),
    edges: edges.filter(
      ({ id, source, target }) => !edgeIds.has(id) && !nodeIds.has(source) && !nodeIds.has(target),
    ),
    contextMenu: null,
  };
}

/**
 * Deletes selected nodes and edges together, and gives null when there is nothing to delete.
 */
export function deleteSelection(state: FlowSnapshot): FlowEdit {
  const { nodes, edges, selectedId } = state;
  const doomedNodes = selectedOrCurrentNodes(nodes, selectedId);
  let doomedEdges = edges.filter(({ selected }) => selected);
  // Only when nothing else is found is `selectedId` tried as the id of an edge.
  if (doomedNodes.length + doomedEdges.length === 0)
    doomedEdges = edges.filter(({ id }) => id === selectedId);
  if (doomedNodes.length + doomedEdges.length === 0) return null;
  const idsOf = (elements: { id: string }[]) => new Set(elements.map(({ id }) => id));
  return { ...withoutElements(state, idsOf(doomedNodes), idsOf(doomedEdges)), selectedId: null };
}

export function deleteById(state: FlowSnapshot, id: string, type: 'node' | 'edge'): FlowEdit {
  const ids = new Set([id]);
  const none = new Set<string>();
  return {
    ...withoutElements(state, type === 'node' ? ids : none, type === 'edge' ? ids : none),
    selectedId: state.selectedId === id ? null : state.selectedId,
  };
}

/**
 * Keeps only edges between copied nodes. With "a" and "b" copied, an edge from "a" to "b" becomes
 * source 0 and target 1, and one from "b" to an uncopied "c" is dropped.
 */
export function copySelection({ nodes, edges, selectedId }: FlowSnapshot): FlowClipboard | null {
  const copied = selectedOrCurrentNodes(nodes, selectedId);
  if (copied.length === 0) return null;
  const indexes = new Map(copied.map(({ id }, index) => [id, index]));
  return {
    nodes: copied.map(({ type, data, position }) => ({ type, data: structuredClone(data), position })),
    edges: edges.flatMap(({ source, target, sourceHandle }) => {
      const sourceIndex = indexes.get(source);
      const targetIndex = indexes.get(target);
      return sourceIndex === undefined || targetIndex === undefined
        ? []
        : [{ sourceIndex, targetIndex, sourceHandle }];
    }),
  };
}

export function pasteClipboard(
  { nodes, edges, activeBoard, clipboard }: FlowEditorFields,
  point?: Point,
): FlowEdit {
  if (!clipboard?.nodes.length) return null;
  // The top left corner of the box around all copied nodes. Nodes at (100, 40) and (160, 0) give
  // (100, 0), which is the corner that `point` places.
  const left = Math.min(...clipboard.nodes.map(({ position }) => position.x));
  const top = Math.min(...clipboard.nodes.map(({ position }) => position.y));
  // The shift is snapped once for the whole group, so the nodes keep their distances from each
  // other. Without a point, the copies land two grid cells to the right and below.
  const offset = point
    ? snapToFlowGrid({ x: point.x - left, y: point.y - top })
    : { x: 2 * flowGridSize, y: 2 * flowGridSize };
  const pasted = clipboard.nodes.map(({ type, data, position }) => {
    const place = { x: position.x + offset.x, y: position.y + offset.y };
    // Cloned anew for each paste, so that two pastes of one clipboard don't share data.
    const node = { id: newFlowId('n'), type, position: place, data: structuredClone(data) } as FlowNode;
    return { ...toCanvasNode(node, activeBoard), selected: true };
  });
  // The indexes fit because `pasted` has the order of the clipboard's nodes.
  const pastedEdges = clipboard.edges.map(({ sourceIndex, targetIndex, sourceHandle }) =>
    toCanvasEdge({
      id: newFlowId('e'),
      source: pasted[sourceIndex]!.id,
      sourceHandle,
      target: pasted[targetIndex]!.id,
    }),
  );
  // The clipboard takes over the new positions, so a second paste without a point lands two cells
  // beyond the first and doesn't cover it.
  return {
    nodes: [...nodes.map((node) => withSelected(node, false)), ...pasted],
    edges: [...edges.map((edge) => withSelected(edge, false)), ...pastedEdges],
    selectedId: pasted[0]!.id,
    addMenu: null,
    contextMenu: null,
    clipboard: {
      nodes: pasted.map(({ type, data, position }) => ({ type, data, position })),
      edges: clipboard.edges,
    },
  };
}

/**
 * Nodes of the board go with it, and so do edges that lose an end. Removing the last board puts
 * `mainBoard` in its place, so the list is never empty.
 */
export function removeBoard({ boards, nodes, edges }: FlowSnapshot, id: string) {
  const keptBoards = boards.filter((board) => board.id !== id);
  const keptNodes = nodes.filter(({ boardId }) => boardId !== id);
  const keptIds = new Set(keptNodes.map((node) => node.id));
  return {
    boards: keptBoards.length > 0 ? keptBoards : [mainBoard],
    nodes: keptNodes,
    edges: edges.filter(({ source, target }) => keptIds.has(source) && keptIds.has(target)),
  };
}
