/*
 * Turns an unknown value into a typed flow in two stages. The zod schema checks the shape, fills
 * in defaults and passes the edges through `upgradeEdges`; then `validateFlow` examines the
 * resulting graph. A value that fails the first stage gives a null flow and skips the second. A
 * graph with errors is still returned, so callers must look at `issues` as well as `flow`.
 */
import { z } from 'zod';
import type { BotFlow, FlowEdge, FlowNode } from '../records/botFlow.ts';
import { type FlowCheckResult, validateFlow } from './validateFlow.ts';
import { botCommands, flowConditions, flowHandles, matchModes } from './vocabulary.ts';

const id = z.string().min(1);
/**
 * The default lets a document leave out `data` for kinds that have no settings.
 */
const noData = z.object({}).default({});
const match = z.enum(matchModes);
const texts = z.array(z.string());

const nodeOf = <Kind extends string, Data extends z.ZodType>(kind: Kind, data: Data) =>
  z.object({
    id,
    type: z.literal(kind),
    boardId: id.optional(),
    position: z.object({ x: z.number(), y: z.number() }),
    data,
  });

/**
 * Choosing by `type` gives an unknown kind one error at that field instead of errors from every
 * variant. Numbers are checked for type only: a wait of 600.5 seconds passes here and is reported
 * by the graph check.
 */
const node = z.discriminatedUnion('type', [
  nodeOf(
    'trigger.message',
    z.object({
      patterns: texts,
      match,
      onlyWhenAddressed: z.boolean(),
      replyOncePerChat: z.boolean().default(true),
      onlyInLobby: z.boolean().default(true),
      onlyInGame: z.boolean().default(true),
      gameSlug: z.string().default(''),
      gameName: z.string().default(''),
    }),
  ),
  nodeOf('trigger.skipMessage', z.object({ patterns: texts, match })),
  nodeOf('trigger.join', noData),
  nodeOf('trigger.insult', noData),
  nodeOf('action.say', z.object({ text: z.string(), onlyWhenTarget: z.boolean().optional() })),
  nodeOf('action.command', z.object({ command: z.enum(botCommands) })),
  nodeOf('action.wait', z.object({ seconds: z.number() })),
  nodeOf('action.random', z.object({ texts })),
  nodeOf('action.ai', z.object({ guidance: z.string() })),
  nodeOf(
    'info.ai',
    z.object({ text: z.string(), scope: z.enum(['all', 'lobby', 'game']), gameSlugs: z.array(id) }),
  ),
  nodeOf('action.stop', noData),
  nodeOf(
    'control.if',
    z.object({
      condition: z.enum(flowConditions),
      params: z
        .object({
          n: z.number().optional(),
          seconds: z.number().optional(),
          pattern: z.string().optional(),
        })
        .default({}),
    }),
  ),
  nodeOf('control.random', noData),
  nodeOf('control.loop', z.object({ everySeconds: z.number() })),
]);

const edge = z.object({
  id,
  source: id,
  // "fixed" is an older name of "random".
  sourceHandle: z.enum([...flowHandles, 'fixed']).optional(),
  target: id,
});

type StoredEdge = z.output<typeof edge>;

/**
 * JSON keeps the ids apart whatever they contain; joined by "-", the pairs "a-b", "c" and "a",
 * "b-c" would look alike.
 */
const pairOf = ({ source, target }: StoredEdge) => JSON.stringify([source, target]);

/** Renames the handle "fixed" to "random"; of two such edges between the same nodes one stays. */
function upgradeEdges(nodes: FlowNode[], edges: StoredEdge[]): FlowEdge[] {
  const randomIds = new Set(nodes.filter(({ type }) => type === 'control.random').map(({ id }) => id));
  // An edge without a handle counts as "random" when it leaves a `control.random` node, as that is
  // the node's first output.
  const isRandom = ({ source, sourceHandle = 'random' }: StoredEdge) =>
    sourceHandle === 'random' && randomIds.has(source);
  // Collected before the edges are rewritten, so a "fixed" edge gives way to a "random" one that
  // comes later in the list.
  const pairs = new Set(edges.filter(isRandom).map(pairOf));
  return edges.flatMap((stored) => {
    const { sourceHandle } = stored;
    if (sourceHandle !== 'fixed') return [{ ...stored, sourceHandle }];
    if (pairs.has(pairOf(stored))) return [];
    // Makes a second "fixed" edge between the same nodes drop out as well.
    pairs.add(pairOf(stored));
    return [{ ...stored, sourceHandle: 'random' as const }];
  });
}

/** Fills in defaults, and drops fields that it does not name. */
export const flowSchema = z
  .object({
    version: z.literal(1),
    boards: z
      .array(z.object({ id, name: z.string().trim().min(1) }))
      .min(1)
      .optional(),
    nodes: z.array(node),
    edges: z.array(edge),
    settings: z.object({ enabled: z.boolean(), disableLegacyProactive: z.boolean() }),
  })
  .transform((flow): BotFlow => ({ ...flow, edges: upgradeEdges(flow.nodes, flow.edges) }));

/**
 * `too_small` covers an empty id, a blank board name and an empty `boards` list.
 */
function describeProblem(code: string | undefined): string {
  if (code === 'too_small') return 'نباید خالی باشد';
  return code === 'invalid_type' ? 'نوع مقدار درست نیست' : 'مقدار ناشناخته است';
}

export interface FlowParseResult {
  /** Null when the value does not have the shape of a document. */
  flow: BotFlow | null;
  issues: FlowCheckResult;
}

/** Reads a document from outside and checks its graph. */
export function parseFlow(value: unknown): FlowParseResult {
  const read = flowSchema.safeParse(value, { error: ({ code }) => describeProblem(code) });
  if (read.success) return { flow: read.data, issues: validateFlow(read.data) };
  // The path ["nodes", 0, "type"] becomes "nodes.0.type: " before the message. A problem with the
  // whole value, such as null, has no path and keeps the bare message.
  const errors = read.error.issues.map(({ message, path }) => ({
    level: 'error' as const,
    message: path.length > 0 ? `${path.join('.')}: ${message}` : message,
  }));
  return { flow: null, issues: { ok: false, errors, warnings: [] } };
}
