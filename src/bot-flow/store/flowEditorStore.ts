/*
 * Keeps the bot flow being edited as canvas state, together with its selection, menus, clipboard
 * and check results. Changes to the document go through `edit`, which stores the state before them
 * as an undo step and checks the result, while mere changes of the view are set directly. Undo and
 * redo move whole snapshots between two stacks that live outside the visible state. Snapshots
 * share their objects with the live state, so nodes, edges and boards must be replaced and not
 * changed in place.
 */
import { EdgeChangeset, NodeChangeset } from '@xyflow/react';
import { createStore } from 'zustand/vanilla';
import { emptyFlow } from '#rules/bot-flow/nodes.ts';
import type { BotFlow } from '#rules/records/botFlow.ts';
import { type CanvasEdge, type CanvasNode, newFlowId } from './canvasElements.ts';
import { checkFlowIssues, openDocument, toDocument } from './documents.ts';
import type { FlowEditorState, FlowSnapshot } from './editorState.ts';
import {
  addNode,
  connect,
  copySelection,
  deleteById,
  deleteSelection,
  type FlowEdit,
  pasteClipboard,
  removeBoard,
  selectNodes,
} from './graphEdits.ts';

const maxUndoSteps = 100;

/** The document that the editor of the bots' behaviour shows, and all actions on it. */
export const flowEditorStore = createStore<FlowEditorState>()((set, get) => {
  // Oldest first. `undo` and `redo` read these variables at each call, because `recordStep`
  // replaces the arrays while `travel` changes them in place.
  let undoSteps: FlowSnapshot[] = [];
  let redoSteps: FlowSnapshot[] = [];
  // JSON of the document last marked as saved. `dirty` after undo, redo and saving comes from
  // comparing with it.
  let savedText = '';
  /** A drag is under way whose start is an undo step already. */
  let isDragRecorded = false;

  const takeSnapshot = (): FlowSnapshot => {
    const { nodes, edges, settings, boards, activeBoard, selectedId } = get();
    return { nodes, edges, settings, boards, activeBoard, selectedId };
  };

  // Must run before the state changes. A new step drops what could be redone, since that would
  // lead on from a state that is gone.
  function recordStep() {
    undoSteps = [...undoSteps, takeSnapshot()].slice(-maxUndoSteps);
    redoSteps = [];
  }

  /** Applies a change of the document as one undo step. Returns whether there was one. */
  function edit(change: FlowEdit): boolean {
    if (!change) return false;
    if (!isDragRecorded) recordStep();
    // The checks run on the merged state before it is set, so subscribers get the change and its
    // results in one update.
    const next = { ...get(), ...change };
    set({ ...change, dirty: true, ...checkFlowIssues(toDocument(next)) });
    return true;
  }

  function show(flow: BotFlow) {
    isDragRecorded = false;
    set({ ...openDocument(flow), addMenu: null, contextMenu: null, ...checkFlowIssues(flow) });
  }

  /** Takes the newest step of one stack, and puts the present state on the other. */
  function travel(from: FlowSnapshot[], to: FlowSnapshot[]) {
    const step = from.pop();
    if (!step) return;
    to.push(takeSnapshot());
    isDragRecorded = false;
    const flow = toDocument(step);
    // Compared instead of set to true: going back to the saved document makes it unmodified again.
    const dirty = JSON.stringify(flow) !== savedText;
    set({ ...step, addMenu: null, contextMenu: null, dirty, ...checkFlowIssues(flow) });
  }

  return {
    ...openDocument(emptyFlow),
    dirty: false,
    errors: [],
    warnings: [],
    addMenu: null,
    contextMenu: null,
    clipboard: null,

    // The loaded document starts a new history, so undo can't lead back into the one before it.
    load: (flow) => {
      show(flow);
      undoSteps = [];
      redoSteps = [];
      get().markSaved();
    },
    // Unlike `load`, this keeps the history: one undo brings back the document that the import
    // replaced.
    importFlow: (flow) => {
      recordStep();
      show(flow);
      set({ dirty: true });
    },
    toFlow: () => toDocument(get()),
    revalidate: () => set(checkFlowIssues(get().toFlow())),
    // `flow` may be older than the present document. If a save was sent and the user then typed
    // on, `dirty` stays true, because the present text differs from the saved one.
    markSaved: (flow = get().toFlow()) => {
      savedText = JSON.stringify(flow);
      set({ dirty: JSON.stringify(get().toFlow()) !== savedText });
    },
    undo: () => travel(undoSteps, redoSteps),
    redo: () => travel(redoSteps, undoSteps),

    switchBoard: (id) => {
      // The canvas of the other board never reports the end of a drag on this one.
      isDragRecorded = false;
      set({ ...selectNodes(get(), []), activeBoard: id, addMenu: null, contextMenu: null });
    },
    addBoard: (name) => {
      const board = { id: newFlowId('b'), name };
      // The step is recorded before the switch, so its snapshot holds the old active board and
      // undo returns there.
      edit({ boards: [...get().boards, board] });
      get().switchBoard(board.id);
    },
    removeBoard: (id) => {
      edit(removeBoard(get(), id));
      // `removeBoard` leaves at least one board, so the first one exists.
      get().switchBoard(get().boards[0]!.id);
    },

    onNodesChange: (changes) => {
      const { nodes } = get();
      const changeset = new NodeChangeset<CanvasNode>([...changes]);
      const list = changeset.toArray();
      const next = changeset.applyTo(nodes);
      const moves = changeset.getByType('position');
      // A press without a move reports the old position: nothing to undo.
      const places = new Map(moves.length > 0 ? nodes.map(({ id, position }) => [id, position]) : []);
      const isMoved = moves.some(({ id, position }) => {
        const place = places.get(id);
        return place && position && (place.x !== position.x || place.y !== position.y);
      });
      // Selecting and measuring don't touch the document; adding, removing or replacing nodes
      // does.
      const isEdit =
        isMoved || list.some(({ type }) => type !== 'select' && type !== 'dimensions' && type !== 'position');
      // The checks don't look at positions: the first move of a drag has brought their results up to date.
      const isNextMove = isDragRecorded && list.every(({ type }) => type === 'position');
      if (isEdit && !isNextMove) edit({ nodes: next });
      else set({ nodes: next });
      // Set after `edit`, which must still see the old value to record the first move. A drag from
      // x 0 over 20 to 40 records x 0 at the first move; the second move and the release are only
      // set, so one undo returns to 0. Changes without positions leave the flag as it is.
      if (moves.length > 0)
        isDragRecorded = moves.some(({ dragging }) => dragging) && (isMoved || isDragRecorded);
    },
    onEdgesChange: (changes) => {
      const changeset = new EdgeChangeset<CanvasEdge>([...changes]);
      const edges = changeset.applyTo(get().edges);
      if (changeset.toArray().some(({ type }) => type !== 'select')) edit({ edges });
      else set({ edges });
    },
    onConnect: (connection) => {
      edit(connect(get(), connection));
    },

    setSelectedId: (selectedId) => set({ selectedId }),
    selectNodeIds: (ids) => set(selectNodes(get(), ids)),
    selectAll: () => {
      const { nodes, activeBoard, selectNodeIds } = get();
      selectNodeIds(nodes.filter(({ boardId }) => boardId === activeBoard).map(({ id }) => id));
    },

    setSettings: (part) => {
      edit({ settings: { ...get().settings, ...part } });
    },
    updateNodeData: (id, part) => {
      const change = (node: CanvasNode) => ({ ...node, data: { ...node.data, ...part } }) as CanvasNode;
      edit({ nodes: get().nodes.map((node) => (node.id === id ? change(node) : node)) });
    },
    addNode: (kind, point, from) => {
      edit(addNode(get(), kind, point, from));
    },
    deleteSelection: () => {
      edit(deleteSelection(get()));
    },
    deleteById: (id, type) => {
      edit(deleteById(get(), id, type));
    },

    duplicateNode: (id) => {
      // `copySelection` works on the selection, so the node has to be selected first. The user's
      // clipboard is overwritten.
      get().selectNodeIds([id]);
      get().duplicateSelection();
    },
    copySelection: () => {
      const clipboard = copySelection(get());
      if (clipboard) set({ clipboard, contextMenu: null });
      return clipboard !== null;
    },
    pasteClipboard: (point) => edit(pasteClipboard(get(), point)),
    duplicateSelection: () => {
      if (get().copySelection()) get().pasteClipboard();
    },

    openAddMenu: (addMenu) => set({ addMenu, contextMenu: null }),
    closeAddMenu: () => set({ addMenu: null }),
    openContextMenu: (contextMenu) => set({ contextMenu, addMenu: null }),
    closeContextMenu: () => set({ contextMenu: null }),
  };
});
