import { effectiveHandle } from '#rules/bot-flow/nodes.ts';
import type { BotFlow, FlowHandle, FlowNode, FlowNodeKind } from '#rules/records/botFlow.ts';

export type NodeOf<Kind extends FlowNodeKind> = Extract<FlowNode, { type: Kind }>;

/** A document prepared for walking from node to node. */
export interface Graph {
  flow: Readonly<BotFlow>;
  nodes: ReadonlyMap<string, FlowNode>;
  /** Ids of the nodes that an output leads to; several only for the output "random". */
  targets(nodeId: string, handle: FlowHandle): readonly string[];
  /** Nodes that are tested before this one runs. */
  guards(nodeId: string): readonly NodeOf<'trigger.skipMessage'>[];
}

export const isKind =
  <Kind extends FlowNodeKind>(kind: Kind) =>
  (node: FlowNode): node is NodeOf<Kind> =>
    node.type === kind;

export function createGraph(flow: Readonly<BotFlow>): Graph {
  const nodes = new Map(flow.nodes.map((node) => [node.id, node]));
  const targets = new Map<string, string[]>();
  const guards = new Map<string, NodeOf<'trigger.skipMessage'>[]>();
  const add = <T>(map: Map<string, T[]>, key: string, value: T) =>
    map.set(key, [...(map.get(key) ?? []), value]);
  for (const edge of flow.edges) {
    const source = nodes.get(edge.source);
    add(targets, `${effectiveHandle(edge, source?.type)} ${edge.source}`, edge.target);
    if (source?.type === 'trigger.skipMessage') add(guards, edge.target, source);
  }
  return {
    flow,
    nodes,
    targets: (nodeId, handle) => targets.get(`${handle} ${nodeId}`) ?? [],
    guards: (nodeId) => guards.get(nodeId) ?? [],
  };
}
