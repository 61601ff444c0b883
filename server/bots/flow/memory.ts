import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../../context.ts';
import type { StoredRoomMessage } from '../../store/social.ts';
import type { Graph } from './graph.ts';

/** A person's message as the bots of the room understand it. */
export interface HeardMessage {
  message: Readonly<StoredRoomMessage>;
  /** Without the reply header. */
  text: string;
  isInsult: boolean;
  /** Answers of slow comparisons, by what was compared: all bots of the room ask the same. */
  comparisons: Map<string, Promise<boolean>>;
}

/** One bot on its way through a document. */
export interface Run {
  id: string;
  graph: Graph;
  roomId: string;
  memory: RoomMemory;
  heard: HeardMessage | null;
  startedAt: number;
  /** The node that runs next; null at the end. */
  nodeId: string | null;
  /** Nodes since the last pause. */
  steps: number;
  visited: Set<string>;
}

/** What a bot remembers from entering a room until it leaves. */
export interface RoomMemory {
  /** Id of its member record: a bot that comes back has a new one. */
  memberId: string;
  /** Messages that it has not reacted to yet. */
  unanswered: { heard: HeardMessage; isAddressed: boolean }[];
  /** Silent, except for messages that address it. */
  isStopped: boolean;
  /** Ids of the triggers that have fired. */
  fired: Set<string>;
  /** UUIDs of the people with whom it has exchanged greetings. */
  greeted: Set<UserId>;
  runs: Map<string, Run>;
  /** Ids of the loop nodes that repeat their chain. */
  loops: Set<string>;
}

/** In memory only: after a restart bots begin afresh. */
export function createBotMemory() {
  const memories = new Map<string, RoomMemory>();
  /** Ids of the member with whom the conversation is, by room. */
  const addressees = new Map<string, string>();
  return {
    addressees,
    memories,
    memoryOf(memberId: string): RoomMemory {
      const memory = memories.get(memberId) ?? {
        memberId,
        unanswered: [],
        isStopped: false,
        fired: new Set(),
        greeted: new Set(),
        runs: new Map(),
        loops: new Set(),
      };
      memories.set(memberId, memory);
      return memory;
    },
  };
}

const forgetEveryMs = 60_000;

/** Drops regularly what bots remember of rooms that they have left. */
export function forgetLeftBots({
  alarms,
  botMemory,
  store,
}: Pick<ServerContext, 'alarms' | 'botMemory' | 'store'>) {
  alarms.repeat('bot-memory', forgetEveryMs, () => {
    const { addressees, memories } = botMemory;
    const present = new Set([...store.rooms.all()].flatMap(({ members }) => members.map(({ id }) => id)));
    for (const id of [...memories.keys()]) if (!present.has(id)) memories.delete(id);
    for (const [roomId, id] of [...addressees]) if (!present.has(id)) addressees.delete(roomId);
  });
}

export type BotMemory = ReturnType<typeof createBotMemory>;
