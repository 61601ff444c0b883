/*
 * Checks a bot flow, a graph of nodes and edges, and collects its problems as errors and warnings.
 * The pass over the nodes checks their data and fills the map by id, which the pass over the edges
 * then needs to find both ends. Last, a walk from the triggers finds nodes that no chain leads to.
 * Problems accumulate, so one run can report several. Verdicts on regular expressions stay in a
 * module-wide cache that all runs share.
 */
import type { BotFlow, FlowEdge, FlowNode } from '../records/botFlow.ts';
import { effectiveHandle, hasInput, isSkipMessageKind, isTriggerKind, nodeOutputs } from './nodes.ts';
import { nodeDescriptors } from './vocabulary.ts';

export interface FlowIssue {
  /** Errors prevent saving and importing. */
  level: 'error' | 'warning';
  message: string;
  /**
   * For a fault in an edge's output this is the source node, for a missing input the target. Both
   * ids are absent when, for example, board ids repeat.
   */
  nodeId?: string;
  edgeId?: string;
}

export interface FlowCheckResult {
  /** There are no errors; there may be warnings. */
  ok: boolean;
  errors: FlowIssue[];
  warnings: FlowIssue[];
}

const isBlank = (text: string | undefined) => !text?.trim();

const labelOf = ({ type }: FlowNode) => `نود «${nodeDescriptors[type].label}»`;

/** The editor checks again after every keystroke; patterns rarely change. Longer ones would fill the memory. */
const longestRemembered = 500;
const regexErrors = new Map<string, string | null>();

/**
 * Returns null for a valid pattern and a Persian message for an invalid one. Null is remembered
 * too, so only undefined means that the cache has no answer.
 */
export function regexError(pattern: string): string | null {
  let error = regexErrors.get(pattern);
  if (error !== undefined) return error;
  try {
    // The `u` flag makes the syntax strict: `a\_b` is refused here, though it would compile
    // without the flag.
    new RegExp(pattern, 'iu');
    error = null;
  } catch {
    error = `عبارت منظم نامعتبر: ${pattern}`;
  }
  // Emptying the whole map at the limit keeps it at 1000 entries or fewer without tracking their
  // age.
  if (regexErrors.size >= 1000) regexErrors.clear();
  if (pattern.length <= longestRemembered) regexErrors.set(pattern, error);
  return error;
}

/** Checks the graph of a document with the right shape. */
export function validateFlow({ boards = [], nodes, edges }: BotFlow): FlowCheckResult {
  const errors: FlowIssue[] = [];
  const warnings: FlowIssue[] = [];
  const refuse = (message: string, place: Pick<FlowIssue, 'nodeId' | 'edgeId'> = {}) =>
    errors.push({ level: 'error', message, ...place });
  const warn = (message: string, nodeId: string) => warnings.push({ level: 'warning', message, nodeId });

  const boardIds = new Set(boards.map(({ id }) => id));
  // A set drops repeats: ids a, a, b give size 2 against length 3. The error appears once, however
  // many ids repeat.
  if (boardIds.size < boards.length) refuse('شناسهٔ بورد تکراری است');

  const targets = new Set(edges.map(({ target }) => target));
  const connected = new Set([...targets, ...edges.map(({ source }) => source)]);
  const nodeById = new Map<string, FlowNode>();

  function checkPatterns({ id, data }: FlowNode & { data: { patterns: string[]; match: string } }) {
    if (data.match !== 'regex') return;
    for (const pattern of data.patterns) {
      // A blank pattern is no error; the callers warn when no other pattern is left.
      const error = isBlank(pattern) ? null : regexError(pattern);
      if (error) refuse(error, { nodeId: id });
    }
  }

  for (const node of nodes) {
    const { id } = node;
    if (node.boardId !== undefined && !boardIds.has(node.boardId))
      refuse('بورد نود پیدا نشد', { nodeId: id });
    if (nodeById.has(id)) refuse(`شناسهٔ نود تکراری است: ${id}`, { nodeId: id });
    // With a repeated id the later node replaces the earlier one, so edges are checked against the
    // later.
    nodeById.set(id, node);
    if (node.type === 'action.wait' && (node.data.seconds < 0 || node.data.seconds > 600))
      refuse('مدت صبر باید بین ۰ تا ۶۰۰ ثانیه باشد', { nodeId: id });
    if (node.type === 'control.loop' && node.data.everySeconds < 5)
      refuse('بازهٔ حلقه باید حداقل ۵ ثانیه باشد', { nodeId: id });
    if (node.type === 'trigger.message') {
      checkPatterns(node);
      // `every` is also true for an empty list, so a node without patterns gets the warning too.
      if (node.data.patterns.every(isBlank)) warn('تریگر پیام هیچ الگوی غیرخالی ندارد', id);
      if (!node.data.onlyInLobby && !node.data.onlyInGame)
        warn('حداقل یکی از «فقط در لابی» یا «فقط در بازی» باید روشن باشد', id);
    }
    if (node.type === 'trigger.skipMessage') {
      checkPatterns(node);
      if (node.data.patterns.every(isBlank)) warn('نود «اگر این پیام بود اجرا نشه» هیچ متنی ندارد', id);
      if (!connected.has(id)) warn('این نود را به همان زنجیرهٔ پیام/صبر وصل کن', id);
    }
    if (
      node.type === 'control.if' &&
      node.data.condition === 'messageMatches' &&
      isBlank(node.data.params.pattern)
    )
      warn('شرط messageMatches بدون الگو است', id);
  }

  const edgeIds = new Set<string>();
  /** The edge that uses an output, or a pair of nodes for outputs with several targets. */
  const takenOutputs = new Map<string, string>();

  function checkEdge(edge: FlowEdge) {
    const { id } = edge;
    const source = nodeById.get(edge.source);
    if (!source) return refuse('یال به نود مبدأ ناموجود وصل است', { edgeId: id });
    const target = nodeById.get(edge.target);
    if (!target) return refuse('یال به نود مقصد ناموجود وصل است', { edgeId: id });
    // Without a return, so that the same edge can also be reported for its output below.
    if (!hasInput(target.type)) refuse(`${labelOf(target)} ورودی ندارد`, { nodeId: target.id, edgeId: id });
    const place = { nodeId: source.id, edgeId: id };
    const outputs = nodeOutputs(source.type);
    if (outputs.length === 0) return refuse(`${labelOf(source)} خروجی ندارد`, place);
    const handle = effectiveHandle(edge, source.type);
    if (!outputs.includes(handle)) return refuse(`خروجی «${handle}» برای این نود مجاز نیست`, place);
    const isRandom = handle === 'random';
    // The key names what may be used once. For `out` of node a it is `["a","out"]`, so a second
    // edge from there collides whatever its target. For `random` the target belongs to the key, so
    // a may lead to b and c, but not twice to b.
    const output = JSON.stringify(isRandom ? [source.id, handle, target.id] : [source.id, handle]);
    // The first edge keeps the output. A holder with the same id is a repeated edge id, which the
    // loop below has already reported.
    const holder = takenOutputs.get(output);
    if (holder === undefined) takenOutputs.set(output, id);
    else if (holder !== id)
      refuse(
        isRandom
          ? 'خروجی رندوم فقط یک‌بار می‌تواند به هر نود وصل شود'
          : 'هر خروجی فقط می‌تواند به یک نود وصل شود',
        place,
      );
  }

  for (const edge of edges) {
    if (edgeIds.has(edge.id)) refuse(`شناسهٔ یال تکراری است: ${edge.id}`, { edgeId: edge.id });
    edgeIds.add(edge.id);
    checkEdge(edge);
  }

  for (const { id, type } of nodes) {
    if (isTriggerKind(type) && targets.has(id)) refuse('تریگر نباید یال ورودی داشته باشد', { nodeId: id });
  }

  const reached = findReached(nodes, edges);
  for (const node of nodes) {
    // Skip-message nodes are exempt because they have their own warning when no edge touches them.
    const needsTrigger = hasInput(node.type) && !isSkipMessageKind(node.type);
    if (needsTrigger && !reached.has(node.id)) warn(`${labelOf(node)} به هیچ تریگری وصل نیست`, node.id);
  }
  return { ok: errors.length === 0, errors, warnings };
}

/** Ids of the nodes that any chain leads to, also over edges with errors. */
function findReached(nodes: FlowNode[], edges: FlowEdge[]): Set<string> {
  const next = new Map<string, string[]>();
  for (const { source, target } of edges) {
    const held = next.get(source);
    if (held) held.push(target);
    else next.set(source, [target]);
  }
  // Adding an id that is already in the set changes nothing, so a cycle such as a, b, a comes to
  // an end.
  const reached = new Set(nodes.filter(({ type }) => isTriggerKind(type)).map(({ id }) => id));
  // A set's iteration includes what is added during it.
  for (const id of reached) for (const target of next.get(id) ?? []) reached.add(target);
  return reached;
}
