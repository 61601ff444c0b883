import type { EdgeChange, NodeChange } from '@xyflow/react';
import type { FlowIssue } from '#rules/bot-flow/validateFlow.ts';
import type {
  BotFlow,
  FlowBoard,
  FlowHandle,
  FlowNodeData,
  FlowNodeKind,
  FlowSettings,
} from '#rules/records/botFlow.ts';
import type { CanvasEdge, CanvasNode } from './canvasElements.ts';

/** What undo brings back. Its lists are never changed in place. */
export interface FlowSnapshot {
  nodes: CanvasNode[];
  edges: CanvasEdge[];
  settings: FlowSettings;
  boards: FlowBoard[];
  activeBoard: string;
  /** A node or an edge. */
  selectedId: string | null;
}

interface Point {
  x: number;
  y: number;
}

/** The menu of kinds to add, at a point of the screen. */
export interface FlowAddMenu extends Point {
  /** The node whose output the new node will follow. */
  sourceId: string | null;
  sourceHandle: FlowHandle;
  /** Opened from the empty canvas. */
  triggersOnly: boolean;
}

/** The right-click menu, at a point of the screen. */
export interface FlowContextMenu extends Point {
  kind: 'pane' | 'node' | 'selection' | 'edge';
  /** Of the node or edge. */
  id?: string;
  /** The point on the canvas, for "pane". */
  flowX?: number;
  flowY?: number;
}

export interface FlowClipboard {
  nodes: { type: FlowNodeKind; data: FlowNodeData[FlowNodeKind]; position: Point }[];
  /** Indexes of `nodes`. */
  edges: { sourceIndex: number; targetIndex: number; sourceHandle?: FlowHandle }[];
}

export interface FlowConnection {
  source: string | null;
  sourceHandle?: string | null;
  target: string | null;
}

export interface FlowEditorFields extends FlowSnapshot {
  /** There are changes that have not been saved. */
  dirty: boolean;
  errors: FlowIssue[];
  warnings: FlowIssue[];
  addMenu: FlowAddMenu | null;
  contextMenu: FlowContextMenu | null;
  clipboard: FlowClipboard | null;
}

export interface FlowEditorState extends FlowEditorFields {
  /** Shows a document from the server. It counts as saved, and undo starts anew. */
  load: (flow: BotFlow) => void;
  /** Replaces the document; `undo` brings the previous one back. */
  importFlow: (flow: BotFlow) => void;
  toFlow: () => BotFlow;
  revalidate: () => void;
  markSaved: (flow?: BotFlow) => void;
  undo: () => void;
  redo: () => void;
  switchBoard: (id: string) => void;
  addBoard: (name: string) => void;
  removeBoard: (id: string) => void;
  onNodesChange: (changes: Iterable<NodeChange<CanvasNode>>) => void;
  onEdgesChange: (changes: Iterable<EdgeChange<CanvasEdge>>) => void;
  onConnect: (connection: FlowConnection) => void;
  setSelectedId: (id: string | null) => void;
  selectNodeIds: (ids: string[]) => void;
  /** All nodes of the active board. */
  selectAll: () => void;
  setSettings: (part: Partial<FlowSettings>) => void;
  updateNodeData: (id: string, part: Partial<FlowNodeData[FlowNodeKind]>) => void;
  addNode: (kind: FlowNodeKind, point: Point, from?: { sourceId: string; handle: FlowHandle }) => void;
  deleteSelection: () => void;
  deleteById: (id: string, type: 'node' | 'edge') => void;
  duplicateNode: (id: string) => void;
  /** Returns whether something was copied. */
  copySelection: () => boolean;
  /** The top left corner of the copies goes to the point. Returns whether something was pasted. */
  pasteClipboard: (point?: Point) => boolean;
  duplicateSelection: () => void;
  openAddMenu: (menu: FlowAddMenu) => void;
  closeAddMenu: () => void;
  openContextMenu: (menu: FlowContextMenu) => void;
  closeContextMenu: () => void;
}
