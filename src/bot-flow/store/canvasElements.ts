import { type Edge, MarkerType, type Node } from '@xyflow/react';
import type { FlowEdge, FlowHandle, FlowNode, FlowNodeData, FlowNodeKind } from '#rules/records/botFlow.ts';

/** Canvas units; positions are multiples of it. */
export const flowGridSize = 22;

/** A node as the editor holds it, with what the canvas keeps on it: selection, size, drag. */
export type CanvasNode = {
  [Kind in FlowNodeKind]: Node<FlowNodeData[Kind], Kind> & { type: Kind; boardId: string };
}[FlowNodeKind];

export type CanvasEdge = Omit<Edge, 'sourceHandle'> & { sourceHandle?: FlowHandle };

interface Point {
  x: number;
  y: number;
}

// Adding 0 turns -0 into 0.
const snap = (value: number) => Math.round(value / flowGridSize) * flowGridSize + 0;

export const snapToFlowGrid = ({ x, y }: Point): Point => ({ x: snap(x), y: snap(y) });

/** `crypto.randomUUID` exists on HTTPS pages and loopback hosts only. */
export function newFlowId(prefix: 'n' | 'e' | 'b'): string {
  const bytes = crypto.getRandomValues(new Uint8Array(5));
  return `${prefix}_${Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')}`;
}

export const toCanvasNode = ({ id, type, boardId, position, data }: FlowNode, defaultBoard: string) =>
  ({ id, type, boardId: boardId ?? defaultBoard, position: snapToFlowGrid(position), data }) as CanvasNode;

const edgeColor = '#a3a3a3';

/** How all edges and the line of a new connection are drawn. */
export const edgeLook = {
  type: 'smoothstep',
  markerEnd: { type: MarkerType.ArrowClosed, width: 18, height: 18, color: edgeColor },
  style: { strokeWidth: 2, stroke: edgeColor },
} satisfies Partial<Edge>;

export const toCanvasEdge = ({ id, source, sourceHandle, target }: FlowEdge): CanvasEdge => ({
  id,
  source,
  sourceHandle,
  target,
  ...edgeLook,
});

/** The output where an edge is drawn: older documents name "random" "fixed". */
export function drawnHandle({ sourceHandle }: CanvasEdge): FlowHandle | undefined {
  const stored: string | undefined = sourceHandle;
  return stored === 'fixed' ? 'random' : sourceHandle;
}

export function selectedOrCurrentNodes(nodes: CanvasNode[], selectedId: string | null): CanvasNode[] {
  const selected = nodes.filter((node) => node.selected);
  return selected.length > 0 ? selected : nodes.filter(({ id }) => id === selectedId);
}
