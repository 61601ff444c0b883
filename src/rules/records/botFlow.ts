/** Node graph that controls the bots' behaviour in rooms: trigger nodes start chains of other nodes. */
export interface BotFlow {
  version: 1;
  boards?: FlowBoard[];
  nodes: FlowNode[];
  edges: FlowEdge[];
  settings: FlowSettings;
}

/** A named part of the graph. */
export interface FlowBoard {
  id: string;
  name: string;
}

export interface FlowSettings {
  enabled: boolean;
  disableLegacyProactive: boolean;
}

export type FlowHandle = 'out' | 'yes' | 'no' | 'random';

export interface FlowEdge {
  id: string;
  source: string;
  /** The first output of the source node by default. */
  sourceHandle?: FlowHandle;
  target: string;
}

export type FlowMatchMode = 'exact' | 'contains' | 'ai' | 'regex';

export type BotCommand = 'leave' | 'ready' | 'start' | 'report' | 'accept-all-friends' | 'none';

export type FlowCondition =
  | 'me.isOwner'
  | 'me.isReady'
  | 'me.isMale'
  | 'onlyMeNotReady'
  | 'senderIsOwner'
  | 'humanCount>=n'
  | 'noMessageSince'
  | 'allHumansReady'
  | 'inMatch'
  | 'insult'
  | 'mentionsMe'
  | 'messageMatches';

/** Fields of each kind of node. */
export interface FlowNodeData {
  'trigger.message': {
    patterns: string[];
    match: FlowMatchMode;
    onlyWhenAddressed: boolean;
    replyOncePerChat: boolean;
    onlyInLobby: boolean;
    onlyInGame: boolean;
    /** Empty for every game. */
    gameSlug: string;
    gameName: string;
  };
  'trigger.skipMessage': { patterns: string[]; match: FlowMatchMode };
  'trigger.join': Record<string, never>;
  'trigger.insult': Record<string, never>;
  'action.say': { text: string; onlyWhenTarget?: boolean };
  'action.command': { command: BotCommand };
  'action.wait': { seconds: number };
  'action.random': { texts: string[] };
  'action.ai': { guidance: string };
  'info.ai': { text: string; scope: 'all' | 'lobby' | 'game'; gameSlugs: string[] };
  'action.stop': Record<string, never>;
  'control.if': { condition: FlowCondition; params: { n?: number; seconds?: number; pattern?: string } };
  'control.random': Record<string, never>;
  'control.loop': { everySeconds: number };
}

export type FlowNodeKind = keyof FlowNodeData;

export type FlowNode = {
  [Kind in FlowNodeKind]: {
    id: string;
    type: Kind;
    /** The first board by default. */
    boardId?: string;
    /** Canvas units, pixels at zoom 1. */
    position: { x: number; y: number };
    data: FlowNodeData[Kind];
  };
}[FlowNodeKind];
