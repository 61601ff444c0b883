import { isSkipMessageKind, isTriggerKind } from '#rules/bot-flow/nodes.ts';
import { flowNodeKinds } from '#rules/bot-flow/vocabulary.ts';
import type { FlowNodeKind } from '#rules/records/botFlow.ts';

/** Kinds that can be added: the triggers, or all others. The kind that skips a message is in both lists. */
export const paletteKinds = (triggers: boolean): FlowNodeKind[] =>
  flowNodeKinds.filter(
    (kind) => kind !== 'action.random' && (isSkipMessageKind(kind) || isTriggerKind(kind) === triggers),
  );

export const paletteOrder = [...new Set([...paletteKinds(true), ...paletteKinds(false)])];
