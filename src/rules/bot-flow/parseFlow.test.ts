/*
 * Checks how `parseFlow` treats documents in three groups: those of the right shape with faults in
 * the graph, those whose shape is refused, and older ones that are upgraded while being read. The
 * helpers build small documents from the real defaults, so a case names only what it changes. The
 * last test covers `effectiveHandle` on its own, without a document.
 */
import { expect, test } from 'vitest';
import type { FlowNodeKind } from '../records/botFlow.ts';
import { createFlowNode, defaultNodeData, effectiveHandle, emptyFlow } from './nodes.ts';
import { parseFlow } from './parseFlow.ts';

const place = { x: 0, y: 0 };
/**
 * `data` is laid over the defaults of the kind, and may hold wrong types on purpose, such as
 * `seconds: '3'`.
 */
const node = (type: FlowNodeKind, id: string, data: object = {}) => ({
  ...createFlowNode(type, id, place),
  data: { ...defaultNodeData(type), ...data },
});
const message = node('trigger.message', 'start', { patterns: ['سلام'] });
/**
 * The handle is part of the id, so parallel edges with different handles get different ids.
 * Without a handle the field is left out entirely, not set to undefined.
 */
const edge = (source: string, target: string, sourceHandle?: string) => ({
  id: `${source}-${target}-${sourceHandle}`,
  source,
  target,
  ...(sourceHandle && { sourceHandle }),
});
/**
 * `rest` comes last, so it can add `boards` or replace a field of the empty flow.
 */
const flowOf = (nodes: object[], edges: object[] = [], rest: object = {}) => ({
  ...emptyFlow,
  nodes,
  edges,
  ...rest,
});

/**
 * Errors come before warnings in the list. Zero-width non-joiners are removed, so the expected
 * texts are written without them.
 */
const problems = (flow: unknown) => {
  const { errors, warnings } = parseFlow(flow).issues;
  return [...errors, ...warnings].map((issue) => issue.message.replaceAll('\u200c', ''));
};

// Expected lists are complete, so an extra message fails the case too. The wait of 600.5 and the
// loop of 4.9 lie just outside their limits of 600 and 5. The unnamed edge from `control.if`
// counts as "yes" and therefore clashes with the edge that says so. For an edge with both ends
// missing, only the source is reported.
test.each<[string, object, string[]]>([
  ['nothing', emptyFlow, []],
  ['an unconnected kind', flowOf([node('action.say', 'a')]), ['نود «بگو» به هیچ تریگری وصل نیست']],
  ['knowledge for the model', flowOf([node('info.ai', 'a')]), []],
  [
    'a lone guard',
    flowOf([node('trigger.skipMessage', 'a')]),
    ['نود «اگر این پیام بود اجرا نشه» هیچ متنی ندارد', 'این نود را به همان زنجیرهٔ پیام/صبر وصل کن'],
  ],
  [
    'a trigger that can fire nowhere',
    flowOf([node('trigger.message', 'a', { patterns: ['x'], onlyInLobby: false, onlyInGame: false })]),
    ['حداقل یکی از «فقط در لابی» یا «فقط در بازی» باید روشن باشد'],
  ],
  [
    'a wait and a loop outside their ranges',
    flowOf(
      [
        message,
        node('action.wait', 'w', { seconds: 600.5 }),
        node('control.loop', 'l', { everySeconds: 4.9 }),
      ],
      [edge('start', 'w'), edge('w', 'l')],
    ),
    ['مدت صبر باید بین ۰ تا ۶۰۰ ثانیه باشد', 'بازهٔ حلقه باید حداقل ۵ ثانیه باشد'],
  ],
  [
    'a broken expression, and a blank one',
    flowOf([node('trigger.message', 'a', { match: 'regex', patterns: ['(', ' ', 'ok'] })]),
    ['عبارت منظم نامعتبر: ('],
  ],
  [
    'an edge into a trigger',
    flowOf([message, node('trigger.message', 'b', { patterns: ['x'] })], [edge('start', 'b')]),
    ['نود «پیام» ورودی ندارد', 'تریگر نباید یال ورودی داشته باشد'],
  ],
  [
    'an output that the node does not have',
    flowOf([message, node('action.stop', 'b')], [edge('start', 'b', 'yes')]),
    ['خروجی «yes» برای این نود مجاز نیست'],
  ],
  [
    'two edges from one output, one of them unnamed',
    flowOf(
      [message, node('control.if', 'if'), node('action.say', 'a'), node('action.say', 'b')],
      [edge('start', 'if'), edge('if', 'a'), edge('if', 'b', 'yes')],
    ),
    ['هر خروجی فقط میتواند به یک نود وصل شود'],
  ],
  ['edges into the void', flowOf([], [edge('a', 'b')]), ['یال به نود مبدأ ناموجود وصل است']],
  [
    'a cycle that nothing starts',
    flowOf([node('action.say', 'a'), node('action.wait', 'b')], [edge('a', 'b'), edge('b', 'a')]),
    ['نود «بگو» به هیچ تریگری وصل نیست', 'نود «صبر» به هیچ تریگری وصل نیست'],
  ],
  ['a board that is missing', flowOf([{ ...message, boardId: 'x' }]), ['بورد نود پیدا نشد']],
])('finds what is wrong with %s', (_, flow, expected) => {
  expect(problems(flow)).toEqual(expected);
});

// The last column is how the single error message begins: the path to the field, with array
// indexes, as in "nodes.0.type: ". The blank board name fails because it is trimmed before its
// length is checked.
test.each<[string, unknown, string]>([
  ['no boards in the list', flowOf([], [], { boards: [] }), 'boards: '],
  ['a blank board name', flowOf([], [], { boards: [{ id: 'a', name: '  ' }] }), 'boards.0.name: '],
  ['an unknown kind', flowOf([{ ...message, type: 'x' }]), 'nodes.0.type: '],
  ['a number as text', flowOf([node('action.wait', 'w', { seconds: '3' })]), 'nodes.0.data.seconds: '],
  ['missing settings', { ...emptyFlow, settings: { enabled: true } }, 'settings.disableLegacyProactive: '],
  ['no object', null, ''],
])('refuses %s', (_, flow, path) => {
  const { flow: read, issues } = parseFlow(flow);
  expect(read).toBeNull();
  expect(issues.errors).toHaveLength(1);
  expect(issues.errors[0]?.message.startsWith(path)).toBe(true);
});

test('reads older documents: defaults, unknown fields and the handle "fixed"', () => {
  const old = flowOf(
    [
      {
        id: 'm',
        type: 'trigger.message',
        position: place,
        data: { patterns: ['x'], match: 'exact', onlyWhenAddressed: false },
      },
      { id: 'j', type: 'trigger.join', position: place, selected: true },
      node('control.random', 'r'),
      node('action.say', 'a'),
      node('action.say', 'b'),
    ],
    [edge('m', 'r'), edge('r', 'a', 'random'), edge('r', 'a', 'fixed'), edge('r', 'b', 'fixed')],
  );
  // Four edges go in and three come out: "fixed" from r to a repeats the "random" edge there and
  // is dropped, while the one from r to b is renamed. The join node gains its empty `data` and
  // loses `selected`.
  const { flow, issues } = parseFlow(old);
  expect(issues).toEqual({ ok: true, errors: [], warnings: [] });
  expect(flow?.nodes[0]?.data).toMatchObject({ onlyInLobby: true, onlyInGame: true, gameSlug: '' });
  expect(flow?.nodes[1]).toEqual({ id: 'j', type: 'trigger.join', position: place, data: {} });
  expect(flow?.edges.map(({ sourceHandle, target }) => [sourceHandle, target])).toEqual([
    [undefined, 'r'],
    ['random', 'a'],
    ['random', 'b'],
  ]);
});

// `action.stop` has no outputs, so it shows the final fallback to "out".
test('an edge without a handle leaves the first output', () => {
  const kinds: FlowNodeKind[] = ['control.if', 'control.random', 'action.say', 'action.stop'];
  expect(kinds.map((kind) => effectiveHandle({}, kind))).toEqual(['yes', 'random', 'out', 'out']);
});
