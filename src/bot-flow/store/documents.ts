import { effectiveHandle, flowVersion, isKnownNodeKind } from '#rules/bot-flow/nodes.ts';
import { parseFlow } from '#rules/bot-flow/parseFlow.ts';
import type { BotFlow, FlowBoard, FlowNode } from '#rules/records/botFlow.ts';
import { toCanvasEdge, toCanvasNode } from './canvasElements.ts';
import type { FlowSnapshot } from './editorState.ts';

export const mainBoard: FlowBoard = { id: 'main', name: 'بورد اصلی' };

export function checkFlowIssues(flow: BotFlow) {
  const { errors, warnings } = parseFlow(flow).issues;
  return { errors, warnings };
}

/** What the editor holds for a document. */
export function openDocument(flow: BotFlow): FlowSnapshot {
  // A missing and an empty list both become the main board, so there is always a first board to
  // open and to take nodes that name none.
  const boards = flow.boards?.length ? flow.boards : [mainBoard];
  const activeBoard = boards[0]!.id;
  // effectiveHandle needs the kind of the source node to name an output the edge leaves out; it
  // gets undefined when the source is absent.
  const kinds = new Map(flow.nodes.map(({ id, type }) => [id, type]));
  return {
    boards,
    activeBoard,
    nodes: flow.nodes.map((node) => toCanvasNode(node, activeBoard)),
    edges: flow.edges.map((edge) =>
      toCanvasEdge({ ...edge, sourceHandle: effectiveHandle(edge, kinds.get(edge.source)) }),
    ),
    settings: flow.settings,
    selectedId: null,
  };
}

/**
 * Nodes of unknown kinds are left out, and an edge without a named output gets no sourceHandle key
 * at all.
 */
export const toDocument = ({ boards, nodes, edges, settings }: FlowSnapshot): BotFlow => ({
  version: flowVersion,
  boards,
  nodes: nodes
    .filter(({ type }) => isKnownNodeKind(type))
    .map(({ id, type, boardId, position, data }) => ({ id, type, boardId, position, data }) as FlowNode),
  edges: edges.map(({ id, source, sourceHandle, target }) => ({
    id,
    source,
    ...(sourceHandle && { sourceHandle }),
    target,
  })),
  settings,
});
