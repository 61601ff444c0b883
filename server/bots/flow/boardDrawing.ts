/*
 * Gathers the nodes and edges of one board in two arrays, which every function returned by
 * createBoard appends to. Nothing checks here that an id exists, so an edge may be drawn before
 * the nodes at its ends.
 */
import { defaultNodeData } from '#rules/bot-flow/nodes.ts';
import type { FlowEdge, FlowHandle, FlowNode, FlowNodeData, FlowNodeKind } from '#rules/records/botFlow.ts';

const column = 220;
const row = 66;

/** Draws one board of a document; nodes are placed by column and row. */
export function createBoard(boardId: string) {
  const nodes: FlowNode[] = [];
  const edges: FlowEdge[] = [];

  function add<Kind extends FlowNodeKind>(
    id: string,
    type: Kind,
    [x, y]: [column: number, row: number],
    data: Partial<FlowNodeData[Kind]> = {},
  ) {
    // The place [2, 1] becomes x 440 and y 66.
    const position = { x: x * column, y: y * row };
    nodes.push({ id, type, boardId, position, data: { ...defaultNodeData(type), ...data } } as FlowNode);
  }

  /** Connects the nodes in a chain. */
  function link(...ids: string[]) {
    // The ids a, b and c give the edges a-b and b-c; a single id gives none.
    for (const [index, source] of ids.slice(0, -1).entries()) {
      const target = ids[index + 1] ?? '';
      edges.push({ id: `${source}-${target}`, source, sourceHandle: 'out', target });
    }
  }

  function branch(source: string, sourceHandle: FlowHandle, ...targets: string[]) {
    for (const target of targets)
      edges.push({ id: `${source}-${sourceHandle}-${target}`, source, sourceHandle, target });
  }

  /** Says one of the texts, below each other from the column on. */
  function choose(id: string, [x, y]: [number, number], texts: string[], onlyWhenTarget?: boolean): string[] {
    add(id, 'control.random', [x, y]);
    const says = texts.map((text, index) => {
      const say = `${id}_${index + 1}`;
      // The ids count from 1, so three texts of "quiet_talk" become quiet_talk_1 to quiet_talk_3,
      // each one row lower. They are returned so that the caller can lead the conversation on from
      // them.
      add(say, 'action.say', [x + 1, y + index], onlyWhenTarget ? { text, onlyWhenTarget } : { text });
      return say;
    });
    branch(id, 'random', ...says);
    return says;
  }

  return { nodes, edges, add, link, branch, choose };
}

export type Board = ReturnType<typeof createBoard>;
