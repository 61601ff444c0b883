/*
 * Pairs each node kind with the component that draws its card. The table is built once when the
 * module loads, so its identity stays the same between renders.
 */
import type { FlowNodeKind } from '#rules/records/botFlow.ts';
import { AiNodeCard, CommandNodeCard, InfoAiNodeCard, StopNodeCard, WaitNodeCard } from './ActionCards.tsx';
import { IfNodeCard, LoopNodeCard, RandomNodeCard } from './ControlCards.tsx';
import { LegacyRandomNodeCard, SayNodeCard } from './TextCards.tsx';
import { InsultNodeCard, JoinNodeCard, MessageNodeCard, SkipMessageNodeCard } from './TriggerCards.tsx';

/**
 * With satisfies, a new FlowNodeKind without a card fails type checking, while each entry keeps
 * its own component type.
 */
export const flowNodeTypes = {
  'trigger.message': MessageNodeCard,
  'trigger.skipMessage': SkipMessageNodeCard,
  'trigger.join': JoinNodeCard,
  'trigger.insult': InsultNodeCard,
  'action.say': SayNodeCard,
  'action.command': CommandNodeCard,
  'action.wait': WaitNodeCard,
  'action.random': LegacyRandomNodeCard,
  'action.ai': AiNodeCard,
  'info.ai': InfoAiNodeCard,
  'action.stop': StopNodeCard,
  'control.if': IfNodeCard,
  'control.random': RandomNodeCard,
  'control.loop': LoopNodeCard,
} satisfies Record<FlowNodeKind, unknown>;
