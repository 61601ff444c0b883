import { randomUUID } from 'node:crypto';
import { parseFlow } from '#rules/bot-flow/parseFlow.ts';
import type { BotFlow } from '#rules/records/botFlow.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../../context.ts';
import { Refusal } from '../../refusal.ts';
import type { Store } from '../../store.ts';
import { firstFlow } from './firstFlow.ts';
import { createGraph, type Graph } from './graph.ts';

const keptDocuments = 20;

export const readFlow = ({ botFlows }: Pick<Store, 'botFlows'>): Readonly<BotFlow> =>
  botFlows.get('current')?.flow ?? firstFlow;

/** A saved document is a new object, so each has its own graph. */
const graphs = new WeakMap<Readonly<BotFlow>, Graph>();

export function readGraph(store: Store): Graph {
  const flow = readFlow(store);
  const graph = graphs.get(flow) ?? createGraph(flow);
  graphs.set(flow, graph);
  return graph;
}

/** Bots follow the new document at once. The replaced one is kept, because the last of two editors wins. */
export function saveFlow({ now, store }: ServerContext, userId: UserId, value: unknown): Readonly<BotFlow> {
  const { flow, issues } = parseFlow(value);
  if (!flow || !issues.ok) throw new Refusal(issues.errors[0]?.message ?? 'ساختار بورد نامعتبر است');
  const { botFlows, replacedBotFlows } = store;
  store.change(() => {
    const replacedAt = new Date(now()).toISOString();
    replacedBotFlows.put({ id: randomUUID(), flow: readFlow(store), replacedAt, replacedBy: userId });
    const surplus = replacedBotFlows.size - keptDocuments;
    for (const { id } of [...replacedBotFlows.all()].slice(0, Math.max(0, surplus))) {
      replacedBotFlows.delete(id);
    }
    botFlows.put({ id: 'current', flow });
  });
  return flow;
}
