import type { FlowNode } from '#rules/records/botFlow.ts';
import type { ServerContext } from '../../context.ts';
import { isMatch } from './comparison.ts';
import { readGraph } from './document.ts';
import { type Graph, isKind, type NodeOf } from './graph.ts';
import type { HeardMessage } from './memory.ts';
import { findPlace, type Place } from './place.ts';
import { fire } from './run.ts';

/** Runs the chains for the entry of a bot into a room. */
export function reactToEntry(context: ServerContext, roomId: string, memberId: string) {
  const place = findPlace(context, roomId, memberId);
  const graph = readGraph(context.store);
  if (!place || !graph.flow.settings.enabled) return;
  for (const { id } of graph.flow.nodes.filter(isKind('trigger.join'))) fire(context, graph, id, place);
}

/** Whether the trigger may fire for this bot here and now, whatever the message says. */
function isAwake(
  { botMemory }: ServerContext,
  { data, id }: NodeOf<'trigger.message'>,
  { member, room }: Place,
  isAddressed: boolean,
): boolean {
  const { fired, isStopped } = botMemory.memoryOf(member.id);
  return (
    (data.gameSlug === '' || data.gameSlug === room.slug) &&
    (room.matchId ? data.onlyInGame : data.onlyInLobby) &&
    (data.onlyWhenAddressed ? isAddressed : !isStopped) &&
    !(data.replyOncePerChat && fired.has(id))
  );
}

/** Insults come first, then what was written for this game. */
async function findTrigger(
  context: ServerContext,
  { flow }: Graph,
  place: Place,
  heard: HeardMessage,
  isAddressed: boolean,
): Promise<FlowNode | undefined> {
  const { isStopped } = context.botMemory.memoryOf(place.member.id);
  const forInsults = heard.isInsult && !isStopped ? flow.nodes.find(isKind('trigger.insult')) : undefined;
  if (forInsults) return forInsults;
  const awake = flow.nodes
    .filter(isKind('trigger.message'))
    .filter((trigger) => isAwake(context, trigger, place, isAddressed));
  const ofThisGame = awake.filter(({ data }) => data.gameSlug !== '');
  for (const trigger of [...ofThisGame, ...awake.filter(({ data }) => data.gameSlug === '')]) {
    if (await isMatch(context, heard, trigger.data)) return trigger;
  }
}

/** Starts the path that the document has for this message; false when it has none. */
export async function followMessage(
  context: ServerContext,
  place: Place,
  heard: HeardMessage,
  isAddressed: boolean,
): Promise<boolean> {
  const graph = readGraph(context.store);
  if (!graph.flow.settings.enabled) return false;
  const trigger = await findTrigger(context, graph, place, heard, isAddressed);
  if (trigger) fire(context, graph, trigger.id, place, heard);
  return trigger !== undefined;
}
