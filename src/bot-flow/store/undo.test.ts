/*
 * Tests the history of the flow editor by random walks over its real store. A seeded generator
 * picks actions and their arguments, and documents are compared as JSON text, so selection and
 * menus matter only where they affect that text. The first test undoes and redoes each change at
 * once, the second goes through a long history in both directions. The tests share one store, so
 * each begins with `load`, which also clears the history.
 */
import { expect, test } from 'vitest';
import { emptyFlow } from '#rules/bot-flow/nodes.ts';
import { parseFlow } from '#rules/bot-flow/parseFlow.ts';
import { flowHandles, flowNodeKinds } from '#rules/bot-flow/vocabulary.ts';
import { createRandom, type Random } from '#rules/random.ts';
import { snapToFlowGrid } from './canvasElements.ts';
import { checkFlowIssues } from './documents.ts';
import { flowEditorStore } from './flowEditorStore.ts';

/**
 * Read anew at each call, because the store replaces its state object with every change.
 */
const state = () => flowEditorStore.getState();
const textOf = () => JSON.stringify(state().toFlow());

/** Every action that may change the document, with arguments at random. */
function actionsOf(random: Random) {
  // Undefined for an empty list, which the callers below turn into the id "none". Actions are thus
  // also tried on elements that don't exist.
  const pick = <Value>(values: readonly Value[]) => values[Math.floor(random() * values.length)];
  const point = () => ({ x: random() * 2000 - 1000, y: random() * 2000 - 1000 });
  const cell = () => snapToFlowGrid(point());
  const nodeId = () => pick(state().nodes)?.id ?? 'none';
  const sayId = () => pick(state().nodes.filter(({ type }) => type === 'action.say'))?.id ?? 'none';
  const edgeId = () => pick(state().edges)?.id ?? 'none';
  const addNode = () => state().addNode(pick(flowNodeKinds)!, point());
  const connect = () =>
    state().onConnect({
      source: nodeId(),
      sourceHandle: pick([...flowHandles, undefined]),
      target: nodeId(),
    });
  // Each entry has the same chance of being picked, so listing an action twice doubles its odds.
  // Actions that empty much of the document hold themselves back with a random check, so that it
  // can grow.
  return {
    addNode,
    addAnother: addNode,
    addNext: () =>
      state().addNode(pick(flowNodeKinds)!, point(), { sourceId: nodeId(), handle: pick(flowHandles)! }),
    connect,
    connectAnother: connect,
    move: () => state().onNodesChange([{ type: 'position', id: nodeId(), position: cell() }]),
    // Three moves and a release must count as one change: the walk calls `undo` once and expects
    // the document from before the drag.
    drag: () => {
      const id = nodeId();
      for (const dragging of [true, true, true, false])
        state().onNodesChange([{ type: 'position', id, position: cell(), dragging }]);
    },
    write: () => state().updateNodeData(sayId(), { text: `${random()}` }),
    setSettings: () => state().setSettings({ enabled: random() < 0.5 }),
    addBoard: () => state().addBoard(`${random()}`),
    removeBoard: () => random() < 0.3 && state().removeBoard(pick(state().boards)!.id),
    deleteSelection: () => state().deleteSelection(),
    deleteNode: () => state().deleteById(nodeId(), 'node'),
    deleteEdge: () => state().deleteById(edgeId(), 'edge'),
    removeEdge: () => state().onEdgesChange([{ type: 'remove', id: edgeId() }]),
    duplicate: () => state().duplicateNode(nodeId()),
    paste: () => state().pasteClipboard(random() < 0.5 ? point() : undefined),
    importFlow: () => random() < 0.1 && state().importFlow(emptyFlow),
    select: () => state().selectNodeIds([nodeId(), nodeId()]),
    selectAll: () => random() < 0.3 && state().selectAll(),
    selectEdge: () => state().onEdgesChange([{ type: 'select', id: edgeId(), selected: true }]),
    measure: () =>
      state().onNodesChange([{ type: 'dimensions', id: nodeId(), dimensions: { width: 88, height: 44 } }]),
    switchBoard: () => state().switchBoard(pick(state().boards)!.id),
    copy: () => state().copySelection(),
  };
}

test.each([1, 2, 3, 4, 5])('undo and redo restore the exact document at every step (walk %d)', (seed) => {
  state().load(emptyFlow);
  const random = createRandom(seed);
  const actions = Object.entries(actionsOf(random));
  for (let step = 0; step < 600; step += 1) {
    const [name, act] = actions[Math.floor(random() * actions.length)]!;
    const before = textOf();
    act();
    const after = textOf();
    // Many picks change nothing, such as a selection or an edit of "none". The walk goes on from
    // the redone state, so later steps build on it too.
    if (after !== before) {
      expect(state().dirty, name).toBe(true);
      state().undo();
      expect(textOf(), name).toBe(before);
      state().redo();
      expect(textOf(), name).toBe(after);
    }
    // The store skips its checks for later moves of a drag, so its results are compared with a
    // fresh check after every action.
    const { errors, warnings } = state();
    expect({ errors, warnings }, name).toEqual(checkFlowIssues(state().toFlow()));
    expect(errors, name).toEqual([]);
  }
});

test('a long way back and forth, and a saved document read again', () => {
  state().load(emptyFlow);
  const random = createRandom(6);
  const actions = Object.values(actionsOf(random));
  const texts = [textOf()];
  // Collects 61 texts, the empty document and 60 changes, and leaves out actions without effect on
  // the text.
  while (texts.length <= 60) {
    actions[Math.floor(random() * actions.length)]!();
    if (textOf() !== texts.at(-1)) texts.push(textOf());
  }
  const last = texts.at(-1)!;
  const seen = new Set<string>();
  // The store keeps at most 100 steps, so 100 calls use up its history; calls on an empty stack do
  // nothing.
  for (let step = 0; step < 100; step += 1) {
    state().undo();
    seen.add(textOf());
  }
  // Undo may also pass steps that left the text as it was, so the test asks only that each earlier
  // text turned up, not in which place.
  expect(texts.slice(0, -1).filter((text) => !seen.has(text))).toEqual([]);
  expect(state().dirty).toBe(false);
  for (let step = 0; step < 100; step += 1) state().redo();
  expect(textOf()).toBe(last);
  state().load(parseFlow(JSON.parse(last)).flow!);
  expect(state().toFlow()).toEqual(JSON.parse(last));
});
