/*
 * Checks which nodes findNodes returns for a query and which text it gives as their preview. Each
 * row holds a name, a query and the expected pairs of id and preview, in the order of the nodes.
 */
import { expect, test } from 'vitest';
import type { FlowNode } from '#rules/records/botFlow.ts';
import { findNodes } from './findNodes.ts';

/**
 * The second text has a zero-width non-joiner, outer spaces and a double space, to test
 * normalizing; previews keep the inner ones but are trimmed. Its flag must not be found.
 */
const nodes: Pick<FlowNode, 'id' | 'type' | 'data'>[] = [
  { id: 'n_wait', type: 'action.wait', data: { seconds: 30 } },
  { id: 'n_say', type: 'action.say', data: { text: ' می\u200cآیم  کرمان ', onlyWhenTarget: true } },
  { id: 'n_if', type: 'control.if', data: { condition: 'humanCount>=n', params: { n: 4 } } },
  { id: 'n_end', type: 'action.stop', data: {} },
];

test.each([
  ['digits find numbers', '۳۰', [['n_wait', '30']]],
  ['Arabic letters and other spaces', 'مي آيم كرمان', [['n_say', 'می\u200cآیم  کرمان']]],
  ['a condition by its label', 'تعداد انسان', [['n_if', 'تعداد انسان ≥ n']]],
  ['a parameter', '4', [['n_if', '4']]],
  ['a kind by its label, with the first text of the node', 'بگو', [['n_say', 'می\u200cآیم  کرمان']]],
  [
    'a kind by its key',
    'ACTION.',
    [
      ['n_wait', '30'],
      ['n_say', 'می\u200cآیم  کرمان'],
      ['n_end', undefined],
    ],
  ],
  ['an id', 'n_end', [['n_end', undefined]]],
  ['flags are no texts', 'true', []],
  ['an empty query', ' \u200c ', []],
])('%s', (_, query, expected) => {
  expect(findNodes(nodes, query).map(({ id, preview }) => [id, preview])).toEqual(expected);
});
