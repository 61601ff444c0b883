/*
 * Tests the editor store through its public actions: loading, undo, dragging, connecting, copying,
 * deleting, boards and import. The tests share one store, and a load before each of them replaces
 * the document and restarts undo. Edges are compared as short strings, and undo history is
 * measured by undoing until nothing changes, so that count comes after the checks of the edited
 * state.
 */
import { beforeEach, expect, test } from 'vitest';
import { createFlowNode } from '#rules/bot-flow/nodes.ts';
import type { BotFlow, FlowHandle, FlowNodeKind } from '#rules/records/botFlow.ts';
import { snapToFlowGrid } from './canvasElements.ts';
import { flowEditorStore } from './flowEditorStore.ts';

/**
 * Read anew for each check, since a state object taken earlier does not show later changes.
 */
const state = () => flowEditorStore.getState();

type Edge = [source: string, handle: string | undefined, target: string];

/** Nodes named by their ids, 220 apart, and edges between them. */
const flowOf = (kinds: Record<string, FlowNodeKind>, edges: Edge[] = []): BotFlow => ({
  version: 1,
  nodes: Object.entries(kinds).map(([id, kind], index) => createFlowNode(kind, id, { x: index * 220, y: 0 })),
  edges: edges.map(([source, handle, target]) => ({
    id: `${source}-${target}`,
    source,
    sourceHandle: handle as FlowHandle,
    target,
  })),
  settings: { enabled: true, disableLegacyProactive: false },
});

const edgesOf = () =>
  state().edges.map(({ source, sourceHandle, target }) => `${source} ${sourceHandle} ${target}`);

/**
 * With dragging true the drag goes on, with false it ends; left out, the move stands alone.
 */
const move = (id: string, x: number, dragging?: boolean) =>
  state().onNodesChange([{ type: 'position', id, position: { x, y: 0 }, dragging }]);

/** Undoes everything. */
function countUndoSteps() {
  // An undo with nothing left keeps the same state object, which ends the loop. Afterwards the
  // store shows the oldest state that can be reached, and some tests go on to check it.
  for (let count = 0; ; count += 1) {
    const last = state();
    last.undo();
    if (state() === last) return count;
  }
}

// The order matters: "say" is second, so tests find it as nodes[1], at x 220.
beforeEach(() =>
  state().load(
    flowOf({
      join: 'trigger.join',
      say: 'action.say',
      other: 'action.say',
      if: 'control.if',
      random: 'control.random',
      info: 'info.ai',
      stop: 'action.stop',
    }),
  ),
);

// Halves round up: 11 / 22 is 0.5 and gives 22, while -11 / 22 is -0.5 and gives -0, which must
// become 0 because toEqual tells the two apart.
test.each([
  [11, 22],
  [-11, 0],
  [10.9, 0],
  [-11.1, -22],
])('%d snaps to %d', (value, snapped) => {
  expect(snapToFlowGrid({ x: value, y: value })).toEqual({ x: snapped, y: snapped });
});

test('a loaded document is clean, on the grid and on its first board, and has nothing to undo', () => {
  const flow = flowOf({ join: 'trigger.join', random: 'control.random', say: 'action.say' }, [
    ['join', undefined, 'random'],
    ['random', 'fixed', 'say'],
  ]);
  flow.boards = [
    { id: 'first', name: 'اول' },
    { id: 'second', name: 'دوم' },
  ];
  // 30 / 22 is about 1.36, so the position snaps to one grid step, 22, and -30 to -22.
  flow.nodes[0]!.position = { x: 30, y: -30 };
  state().load(flow);
  expect(state()).toMatchObject({ dirty: false, activeBoard: 'first', errors: [] });
  expect(state().nodes[0]).toMatchObject({ position: { x: 22, y: -22 }, boardId: 'first' });
  // The missing output is filled in as "out", but the older name "fixed" is kept, so the document
  // goes back to the server with it unchanged.
  expect(edgesOf()).toEqual(['join out random', 'random fixed say']);
  expect(state().toFlow().edges[1]).toEqual(flow.edges[1]);
  expect(countUndoSteps()).toBe(0);
});

// Of 101 edits the oldest step is dropped, so undoing stops at the text "1" and not at the loaded
// one. A new edit after an undo discards what could be redone, so the last redo does nothing.
test('the last 100 edits can be undone', () => {
  for (let count = 1; count <= 101; count += 1) state().updateNodeData('say', { text: `${count}` });
  expect(countUndoSteps()).toBe(100);
  expect(state().nodes[1]!.data).toEqual({ text: '1' });
  state().redo();
  expect(state().nodes[1]!.data).toEqual({ text: '2' });
  state().updateNodeData('say', { text: 'new' });
  state().redo();
  expect(state().nodes[1]!.data).toEqual({ text: 'new' });
});

// The first press and release stay at 220 and leave no step. The 30 moves up to 880 make one step
// together, and the single move to 902 makes the second, so two undos return to 220 and to a clean
// document.
test('a drag is one step; a press that moves nothing is none', () => {
  move('say', 220, true);
  move('say', 220, false);
  expect(state().dirty).toBe(false);
  move('say', 220, true);
  for (let step = 1; step <= 30; step += 1) move('say', 220 + step * 22, true);
  move('say', 880, false);
  expect(state().dirty).toBe(true);
  move('say', 902);
  expect(countUndoSteps()).toBe(2);
  expect(state().dirty).toBe(false);
  expect(state().nodes[1]!.position.x).toBe(220);
});

// No release ever arrives here. Switching, even to the board already open, has to end the drag;
// otherwise the text edit would be taken into the drag's step. The undo therefore resets the text
// and keeps x at 242.
test('edits after a board was switched in the middle of a drag can be undone', () => {
  move('say', 242, true);
  state().switchBoard('main');
  state().updateNodeData('say', { text: 'سلام' });
  state().undo();
  expect(state().nodes[1]).toMatchObject({ position: { x: 242 }, data: { text: '' } });
});

test('only saving, undo and redo find out that the content is the saved one', () => {
  state().updateNodeData('say', { text: 'سلام' });
  const sent = state().toFlow();
  // This restores the loaded text by hand, yet the document stays dirty, because an edit does not
  // compare contents. After markSaved the saved text is the one sent, so the undo that brings it
  // back clears the flag.
  state().updateNodeData('say', { text: '' });
  expect(state().dirty).toBe(true);
  state().markSaved(sent);
  expect(state().dirty).toBe(true);
  state().undo();
  expect(state().dirty).toBe(false);
});

// Each row has a name, the connections made in order, and the edges that must remain.
test.each<[string, [string, string | undefined, string][], string[]]>([
  [
    'a second edge of an output replaces the first',
    [
      ['if', 'yes', 'say'],
      ['if', 'yes', 'other'],
    ],
    ['if yes other'],
  ],
  [
    'outputs of a condition are separate',
    [
      ['if', 'yes', 'say'],
      ['if', 'no', 'say'],
    ],
    ['if yes say', 'if no say'],
  ],
  [
    'random leads to several nodes, once to each',
    [
      ['random', 'random', 'say'],
      ['random', undefined, 'other'],
      ['random', 'random', 'say'],
    ],
    ['random random say', 'random random other'],
  ],
  ['the first output is the default', [['if', undefined, 'say']], ['if yes say']],
  [
    'triggers and information have no input',
    [
      ['say', 'out', 'join'],
      ['say', 'out', 'info'],
    ],
    [],
  ],
  [
    'the end and information have no output',
    [
      ['stop', 'out', 'say'],
      ['info', undefined, 'say'],
    ],
    [],
  ],
  [
    'unknown nodes and outputs',
    [
      ['say', 'yes', 'other'],
      ['say', 'out', 'gone'],
      ['gone', 'out', 'say'],
    ],
    [],
  ],
])('connecting: %s', (_, connections, edges) => {
  for (const [source, sourceHandle, target] of connections)
    state().onConnect({ source, sourceHandle, target });
  expect(edgesOf()).toEqual(edges);
  // Distinct connections count one step each, unless all are refused. For "random" three
  // connections, one of them repeated, give two steps; replacing an edge also counts, so the first
  // row expects two steps for its single edge.
  expect(countUndoSteps()).toBe(new Set(connections.map(String)).size * Number(edges.length > 0));
});

// Without treating both names as one output, this would add a second edge to the same target.
test('an edge with the older name of "random" counts as a random edge', () => {
  state().load(flowOf({ random: 'control.random', say: 'action.say' }, [['random', 'fixed', 'say']]));
  state().onConnect({ source: 'random', sourceHandle: 'random', target: 'say' });
  expect(edgesOf()).toEqual(['random fixed say']);
});

// The point (10, 12) snaps to (0, 22), as 12 is past half a grid step. The new edge replaces the
// one to "say". The information node takes no input, so the edge already on the output must
// survive.
test('a node added from an output takes the output over; one without input is not wired', () => {
  state().onConnect({ source: 'if', sourceHandle: 'no', target: 'say' });
  state().addNode('action.wait', { x: 10, y: 12 }, { sourceId: 'if', handle: 'no' });
  const added = state().nodes.at(-1)!;
  expect(added).toMatchObject({ position: { x: 0, y: 22 }, boardId: 'main', selected: true });
  expect(state().selectedId).toBe(added.id);
  expect(edgesOf()).toEqual([`if no ${added.id}`]);
  state().addNode('info.ai', { x: 0, y: 0 }, { sourceId: 'if', handle: 'no' });
  expect(edgesOf()).toHaveLength(1);
});

test('copies keep their edges, land on the grid, and become the clipboard', () => {
  state().load(
    flowOf({ if: 'control.if', say: 'action.say', other: 'action.say' }, [
      ['if', 'no', 'say'],
      ['say', 'out', 'other'],
    ]),
  );
  // Places the two nodes 66 apart, a distance the copies have to keep.
  move('if', 44);
  move('say', 110);
  expect(state().copySelection()).toBe(false);
  expect(state().pasteClipboard()).toBe(false);
  state().selectNodeIds(['if', 'say']);
  state().copySelection();
  const places = () =>
    state()
      .nodes.slice(-2)
      .map(({ position }) => position);
  // 100 snaps to 110, and the second copy follows 66 further at 176.
  state().pasteClipboard({ x: 100, y: 100 });
  expect(places()).toEqual([
    { x: 110, y: 110 },
    { x: 176, y: 110 },
  ]);
  // Without a point, pastes continue from the latest copies: two of them move 110 to 198.
  state().pasteClipboard();
  state().pasteClipboard();
  expect(places()).toEqual([
    { x: 198, y: 198 },
    { x: 264, y: 198 },
  ]);
  const [first, second] = state().nodes.slice(-2);
  // Two loaded edges and one for each of three pastes. The edge to "other" is not copied, as that
  // node was not selected.
  expect(edgesOf()).toHaveLength(5);
  expect(edgesOf().at(-1)).toBe(`${first!.id} no ${second!.id}`);
  expect(state().nodes.filter(({ selected }) => selected)).toEqual([first, second]);
});

test('deletes the selection with its edges, or the one edge that is open', () => {
  state().onConnect({ source: 'if', sourceHandle: 'yes', target: 'say' });
  state().onConnect({ source: 'say', target: 'other' });
  const before = state().nodes;
  state().deleteSelection();
  // Deleting with nothing selected keeps the very same list and adds no undo step.
  expect(state().nodes).toBe(before);
  state().setSelectedId(state().edges[1]!.id);
  state().deleteSelection();
  expect(edgesOf()).toEqual(['if yes say']);
  state().selectNodeIds(['say']);
  state().deleteSelection();
  expect(edgesOf()).toEqual([]);
  expect(state().nodes).toHaveLength(6);
  // Two connections and two deletions; selecting is not a step.
  expect(countUndoSteps()).toBe(4);
});

// A new board becomes the active one, so the added node lands on it. Removing "main" drops its
// seven nodes, and the selection is cleared. The store never stays without a board: removing the
// last one brings back the main board, empty.
test('a removed board takes its nodes along, and the main board replaces the last one', () => {
  state().addBoard('دوم');
  const second = state().activeBoard;
  state().addNode('action.say', { x: 0, y: 0 });
  state().removeBoard('main');
  expect(state()).toMatchObject({ activeBoard: second, selectedId: null, nodes: [{ boardId: second }] });
  state().removeBoard(second);
  expect(state()).toMatchObject({
    activeBoard: 'main',
    nodes: [],
    boards: [{ id: 'main', name: 'بورد اصلی' }],
  });
});

test('an imported document can be undone at once', () => {
  const before = state().toFlow();
  const flow = flowOf({ wait: 'action.wait' });
  // A negative wait is invalid, which shows that importing accepts a faulty document and reports
  // its errors, and that undo takes the errors away together with the content.
  flow.nodes = flow.nodes.map((node) => ({ ...node, data: { seconds: -1 } }) as typeof node);
  state().importFlow(flow);
  expect(state()).toMatchObject({ dirty: true, errors: [{ nodeId: 'wait' }] });
  state().undo();
  expect(state()).toMatchObject({ dirty: false, errors: [] });
  expect(state().toFlow()).toEqual(before);
});
