import { randomUUID } from 'node:crypto';
import type { FlowHandle, FlowNode } from '#rules/records/botFlow.ts';
import type { ServerContext } from '../../context.ts';
import { sayByModel } from './aiReply.ts';
import { runCommand } from './commands.ts';
import { isMatch } from './comparison.ts';
import { isConditionMet } from './conditions.ts';
import { readGraph } from './document.ts';
import type { Graph } from './graph.ts';
import type { HeardMessage, RoomMemory, Run } from './memory.ts';
import { findAddressee, findPlace, type Place } from './place.ts';
import { fillIn, say } from './speech.ts';

/** Documents may lead in circles, so a run that goes on for too long is dropped. */
const mostSteps = 200;
const longestRunMs = 2 * 3_600_000;
const mostRounds = 200;
/** Runs of one bot at the same time. */
const mostRuns = 20;
/** A shorter pause does not count as one, or a circle could keep the server busy. */
const shortestPauseSeconds = 1;

const runAlarm = ({ id }: Run) => `bot-run:${id}`;
const loopAlarm = ({ memberId }: RoomMemory, nodeId: string) => `bot-loop:${memberId}:${nodeId}`;

type Beginning = Pick<Run, 'graph' | 'roomId' | 'memory' | 'heard' | 'startedAt'>;

/** Follows the document from the node that `fromId` leads to. */
function begin(
  context: ServerContext,
  { graph, heard, roomId, startedAt, memory }: Beginning,
  fromId: string,
) {
  if (memory.runs.size >= mostRuns) return console.error(`[bots] too many runs at once, from node ${fromId}`);
  const run: Run = {
    id: randomUUID(),
    graph,
    roomId,
    memory,
    heard,
    startedAt,
    nodeId: pickTarget(context, graph, fromId, 'out'),
    steps: 0,
    visited: new Set(),
  };
  memory.runs.set(run.id, run);
  context.alarms.set(runAlarm(run), context.now(), () => proceed(context, run));
}

export function fire(
  context: ServerContext,
  graph: Graph,
  triggerId: string,
  { member, room }: Place,
  heard: HeardMessage | null = null,
) {
  const memory = context.botMemory.memoryOf(member.id);
  memory.fired.add(triggerId);
  begin(context, { graph, heard, roomId: room.id, startedAt: context.now(), memory }, triggerId);
}

function pickTarget({ random }: ServerContext, graph: Graph, nodeId: string, handle: FlowHandle) {
  const targets = graph.targets(nodeId, handle);
  return targets[Math.floor(random() * targets.length)] ?? null;
}

/** Ends everything that the bot does in this room by itself. */
function stop({ alarms }: ServerContext, memory: RoomMemory) {
  memory.isStopped = true;
  for (const run of memory.runs.values()) alarms.clear(runAlarm(run));
  for (const nodeId of memory.loops) alarms.clear(loopAlarm(memory, nodeId));
  memory.runs.clear();
  memory.loops.clear();
}

/** Repeats the chain after a loop node. A saved document ends the loops of the replaced one. */
function repeatChain(context: ServerContext, run: Run, nodeId: string, seconds: number, rounds = mostRounds) {
  const { graph, roomId, startedAt, memory } = run;
  const { alarms, now, store } = context;
  memory.loops.add(nodeId);
  alarms.set(loopAlarm(memory, nodeId), now() + seconds * 1000, () => {
    const isOver = rounds <= 1 || now() >= startedAt + longestRunMs || readGraph(store) !== graph;
    if (isOver || !findPlace(context, roomId, memory.memberId)) return void memory.loops.delete(nodeId);
    repeatChain(context, run, nodeId, seconds, rounds - 1);
    begin(context, run, nodeId);
  });
}

interface Outcome {
  /** The output by which the run goes on; null ends it. */
  handle: FlowHandle | null;
  pauseSeconds?: number;
}

async function act(context: ServerContext, run: Run, place: Place, node: FlowNode): Promise<Outcome> {
  const { heard, memory } = run;
  const out: Outcome = { handle: 'out' };
  const sayFilled = (text: string) => say(context, place, fillIn(context, place, heard, text));
  switch (node.type) {
    case 'action.say': {
      const isTarget = findAddressee(context, place.room)?.id === place.member.id;
      if (isTarget || !node.data.onlyWhenTarget) sayFilled(node.data.text);
      return out;
    }
    case 'action.random': {
      const texts = node.data.texts.filter((text) => text.trim() !== '');
      sayFilled(texts[Math.floor(context.random() * texts.length)] ?? '');
      return out;
    }
    case 'action.ai':
      await sayByModel(context, place, heard, node.data.guidance);
      return out;
    case 'action.command':
      await runCommand(context, node.data.command, place, heard);
      return out;
    case 'action.wait':
      return { handle: 'out', pauseSeconds: node.data.seconds };
    case 'action.stop':
      stop(context, memory);
      return { handle: null };
    case 'control.if': {
      const { condition, params } = node.data;
      return { handle: (await isConditionMet(condition, { context, place, heard, params })) ? 'yes' : 'no' };
    }
    case 'control.random':
      return { handle: 'random' };
    case 'control.loop':
      repeatChain(context, run, node.id, node.data.everySeconds);
      return out;
    case 'trigger.skipMessage':
      return { handle: heard && (await isMatch(context, heard, node.data)) ? null : 'out' };
    default:
      return { handle: null };
  }
}

/** A message that a guard of this node names ends the run before the node. */
async function isGuarded(context: ServerContext, { graph, heard }: Run, nodeId: string): Promise<boolean> {
  for (const { data } of heard ? graph.guards(nodeId) : []) {
    if (heard && (await isMatch(context, heard, data))) return true;
  }
  return false;
}

/** Why the run has to end although the document leads on. */
function findExcess({ now, store }: ServerContext, run: Run, nodeId: string): string | null {
  if (run.steps >= mostSteps) return 'too many nodes without a pause';
  if (now() >= run.startedAt + longestRunMs) return 'too long';
  // A chain of a replaced document is finished, a circle is not.
  return run.visited.has(nodeId) && readGraph(store) !== run.graph ? 'replaced' : null;
}

/** Runs nodes up to the next pause. After a failure the alarm calls it again, at the node that failed. */
async function proceed(context: ServerContext, run: Run): Promise<void> {
  const { graph, roomId, memory } = run;
  while (run.nodeId !== null && memory.runs.has(run.id)) {
    const node = graph.nodes.get(run.nodeId);
    const excess = findExcess(context, run, run.nodeId);
    if (excess) console.log(`[bots] run dropped at node ${run.nodeId}: ${excess}`);
    if (!node || excess || (await isGuarded(context, run, node.id))) break;
    const place = findPlace(context, roomId, memory.memberId);
    if (!place) break;
    const { handle, pauseSeconds } = await act(context, run, place, node);
    run.steps += 1;
    run.visited.add(node.id);
    run.nodeId = handle && pickTarget(context, graph, node.id, handle);
    if (pauseSeconds === undefined || !run.nodeId || !memory.runs.has(run.id)) continue;
    if (pauseSeconds >= shortestPauseSeconds) run.steps = 0;
    const resumesAt = context.now() + pauseSeconds * 1000;
    return context.alarms.set(runAlarm(run), resumesAt, () => proceed(context, run));
  }
  memory.runs.delete(run.id);
}
