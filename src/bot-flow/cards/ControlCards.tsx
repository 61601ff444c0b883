/*
 * Gives the condition, random and loop nodes their text, leaving size and outputs to
 * `FlowNodeCard`, which derives the outputs from the `type` passed here.
 */
import { conditionLabels } from '#rules/bot-flow/vocabulary.ts';
import { card, secondsText } from './card.ts';
import { FlowNodeCard } from './FlowNodeCard.tsx';

export const IfNodeCard = card<'control.if'>(({ id, data, selected }) => (
  <FlowNodeCard nodeId={id} type="control.if" selected={selected}>
    {conditionLabels[data.condition]}
  </FlowNodeCard>
));

export const RandomNodeCard = card<'control.random'>(({ id, selected }) => (
  <FlowNodeCard nodeId={id} type="control.random" selected={selected} title="Random" />
));

/**
 * The interval is one string below the default title, which stays because no `title` is passed.
 */
export const LoopNodeCard = card<'control.loop'>(({ id, data, selected }) => (
  <FlowNodeCard nodeId={id} type="control.loop" selected={selected}>
    {`هر ${secondsText(data.everySeconds)}`}
  </FlowNodeCard>
));
