/*
 * Fills the flow editor's store with a generated document and shows it on the real canvas. The URL
 * decides between one node of each kind and long chains for load tests. Tests reach the store and
 * a restart function through `window`.
 */
import { ReactFlowProvider } from '@xyflow/react';
import { useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { FlowCanvas } from '#bot-flow/canvas/FlowCanvas.tsx';
import { flowEditorStore } from '#bot-flow/store/flowEditorStore.ts';
import { createFlowNode } from '#rules/bot-flow/nodes.ts';
import { flowNodeKinds } from '#rules/bot-flow/vocabulary.ts';
import type { BotFlow, FlowEdge, FlowNode, FlowNodeKind } from '#rules/records/botFlow.ts';

/** `?nodes=500` shows that many in chains; without it one of each kind. */
const nodeCount = Number(new URLSearchParams(location.search).get('nodes') ?? 0);

const chain: FlowNodeKind[] = [
  'trigger.message',
  'action.wait',
  'control.if',
  'action.say',
  'control.random',
  'action.say',
  'action.command',
  'action.ai',
  'action.say',
  'action.stop',
];

const texts = ['سلام، خوبی؟', 'بزن بریم\nمن آماده‌ام', 'کی شروع کنیم؟'];

function nodeOf(kind: FlowNodeKind, index: number): FlowNode {
  // Ten nodes per row: index 12 lands at x 660 and y 176.
  const position = { x: (index % 10) * 330, y: Math.floor(index / 10) * 176 };
  const node = createFlowNode(kind, `n${index}`, position);
  const text = texts[index % 3]!;
  // Nodes that speak or listen get one of three sample texts in turn; other kinds keep the data
  // they were created with.
  if (node.type === 'action.say') return { ...node, data: { text } };
  return node.type === 'trigger.message' ? { ...node, data: { ...node.data, patterns: [text] } } : node;
}

function createFlow(): BotFlow {
  const kinds =
    nodeCount > 0 ? Array.from({ length: nodeCount }, (_, index) => chain[index % 10]!) : flowNodeKinds;
  // A stop node has no outgoing edge, so each row of ten is a chain of its own with nine edges.
  // With 23 nodes that makes 9 + 9 + 2 = 20 edges.
  const edges: FlowEdge[] =
    nodeCount > 0
      ? kinds.flatMap((kind, index) =>
          kind === 'action.stop' || index + 1 >= kinds.length
            ? []
            : [{ id: `e${index}`, source: `n${index}`, target: `n${index + 1}` }],
        )
      : [];
  return {
    version: 1,
    nodes: kinds.map(nodeOf),
    edges,
    settings: { enabled: true, disableLegacyProactive: false },
  };
}

function loadFlow() {
  flowEditorStore.getState().load(createFlow());
  // Clears copied nodes too, so nothing carries over from an earlier round.
  flowEditorStore.setState({ clipboard: null });
}

// Runs when the module loads, so the store has its document before the canvas first renders.
loadFlow();

/** For tests: the document, and what shows the first one on a new canvas. */
export function FlowScene() {
  const [round, setRound] = useState(0);
  useEffect(() => {
    const startAnew = () =>
      flushSync(() => {
        loadFlow();
        // The round is the provider's key, so raising it mounts a new canvas instead of updating
        // the old one.
        setRound((last) => last + 1);
      });
    Object.assign(window, { flowEditorStore, startAnew });
  }, []);
  return (
    <div className="fixed inset-0">
      <ReactFlowProvider key={round}>
        <FlowCanvas />
      </ReactFlowProvider>
    </div>
  );
}
