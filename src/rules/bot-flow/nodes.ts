/*
 * Describes the node kinds of a bot flow: which accept an incoming edge, which outputs they offer,
 * and what data a new node starts with. `effectiveHandle` builds on `nodeOutputs` to give an edge
 * without a handle a definite output. `createFlowNode` takes its data from the table of factories
 * behind `defaultNodeData`.
 */
import type {
  BotFlow,
  FlowEdge,
  FlowHandle,
  FlowNode,
  FlowNodeData,
  FlowNodeKind,
} from '../records/botFlow.ts';
import { nodeDescriptors } from './vocabulary.ts';

export const flowVersion = 1;

/**
 * `Object.hasOwn` keeps inherited names such as "toString" from passing as kinds.
 */
export const isKnownNodeKind = (value: unknown): value is FlowNodeKind =>
  typeof value === 'string' && Object.hasOwn(nodeDescriptors, value);

/** Kinds that start a chain. `trigger.skipMessage` starts none, although it is named like them. */
export const isTriggerKind = (kind: FlowNodeKind): boolean =>
  kind === 'trigger.message' || kind === 'trigger.join' || kind === 'trigger.insult';

export const isSkipMessageKind = (kind: FlowNodeKind): boolean => kind === 'trigger.skipMessage';

/**
 * `info.ai` has neither input nor outputs, so it stands outside the chains. `trigger.skipMessage`
 * does take an input.
 */
export const hasInput = (kind: FlowNodeKind): boolean => !isTriggerKind(kind) && kind !== 'info.ai';

/**
 * The order matters: the first output is the one that an edge without a handle leaves from, so
 * "yes" must stay before "no".
 */
export function nodeOutputs(kind: FlowNodeKind): readonly FlowHandle[] {
  if (kind === 'control.if') return ['yes', 'no'];
  if (kind === 'control.random') return ['random'];
  return kind === 'action.stop' || kind === 'info.ai' ? [] : ['out'];
}

/** The output that an edge leaves from. */
export const effectiveHandle = (
  { sourceHandle }: Pick<FlowEdge, 'sourceHandle'>,
  sourceKind?: FlowNodeKind,
): FlowHandle => sourceHandle ?? (sourceKind && nodeOutputs(sourceKind)[0]) ?? 'out';

/**
 * Factories rather than constants, so that two nodes do not share a `patterns` or `params` object.
 */
const newData: { [Kind in FlowNodeKind]: () => FlowNodeData[Kind] } = {
  'trigger.message': () => ({
    patterns: [''],
    match: 'contains',
    onlyWhenAddressed: false,
    replyOncePerChat: true,
    onlyInLobby: true,
    onlyInGame: true,
    gameSlug: '',
    gameName: '',
  }),
  'trigger.skipMessage': () => ({ patterns: [''], match: 'exact' }),
  'trigger.join': () => ({}),
  'trigger.insult': () => ({}),
  'action.say': () => ({ text: '' }),
  'action.command': () => ({ command: 'ready' }),
  'action.wait': () => ({ seconds: 2 }),
  'action.random': () => ({ texts: [''] }),
  'action.ai': () => ({ guidance: '' }),
  'info.ai': () => ({ text: '', scope: 'all', gameSlugs: [] }),
  'action.stop': () => ({}),
  'control.if': () => ({ condition: 'me.isOwner', params: {} }),
  'control.random': () => ({}),
  'control.loop': () => ({ everySeconds: 30 }),
};

export const defaultNodeData = <Kind extends FlowNodeKind>(kind: Kind): FlowNodeData[Kind] => newData[kind]();

/**
 * The cast is needed because TypeScript does not link `type` and `data` for a kind known only at
 * run time.
 */
export const createFlowNode = (
  kind: FlowNodeKind,
  id: string,
  position: { x: number; y: number },
): FlowNode => ({ id, type: kind, position, data: defaultNodeData(kind) }) as FlowNode;

export const emptyFlow: BotFlow = {
  version: flowVersion,
  nodes: [],
  edges: [],
  settings: { enabled: true, disableLegacyProactive: false },
};
