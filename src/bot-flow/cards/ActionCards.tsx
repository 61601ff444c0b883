/*
 * Gives each action and info node its face on the canvas. The components pass id, kind and
 * selection on to `FlowNodeCard`, which does the sizing and the handles, and add just the text
 * drawn from the node's data.
 */
import { card, secondsText } from './card.ts';
import { commandLabels } from './commandLabels.ts';
import { FlowNodeCard } from './FlowNodeCard.tsx';

/**
 * A report replaces the card's title, while another command stands below the default one, in a
 * `bdi` that keeps its direction apart from the right-to-left card.
 */
export const CommandNodeCard = card<'action.command'>(({ id, data, selected }) =>
  data.command === 'report' ? (
    <FlowNodeCard nodeId={id} type="action.command" selected={selected} title={commandLabels.report} />
  ) : (
    <FlowNodeCard nodeId={id} type="action.command" selected={selected}>
      <bdi>{commandLabels[data.command]}</bdi>
    </FlowNodeCard>
  ),
);

export const WaitNodeCard = card<'action.wait'>(({ id, data, selected }) => (
  <FlowNodeCard nodeId={id} type="action.wait" selected={selected} title={secondsText(data.seconds)} />
));

/**
 * An empty guidance shows a placeholder, and a long one is cut to a single line.
 */
export const AiNodeCard = card<'action.ai'>(({ id, data, selected }) => (
  <FlowNodeCard nodeId={id} type="action.ai" selected={selected}>
    <div className="truncate">{data.guidance || 'راهنمای مدل…'}</div>
  </FlowNodeCard>
));

export const InfoAiNodeCard = card<'info.ai'>(({ id, data, selected }) => (
  <FlowNodeCard nodeId={id} type="info.ai" selected={selected} split>
    <div className="truncate">{data.text || 'متن اطلاعات…'}</div>
  </FlowNodeCard>
));

export const StopNodeCard = card<'action.stop'>(({ id, selected }) => (
  <FlowNodeCard nodeId={id} type="action.stop" selected={selected} />
));
