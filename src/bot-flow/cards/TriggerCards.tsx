/*
 * Draws the canvas cards of the trigger nodes. They only read the node's data and pass id and
 * selection on to FlowNodeCard; nothing is edited here.
 */
import { matchModeLabels } from '#rules/bot-flow/vocabulary.ts';
import { card } from './card.ts';
import { FlowNodeCard } from './FlowNodeCard.tsx';

export const MessageNodeCard = card<'trigger.message'>(({ id, data, selected }) => {
  // The trim only decides on the fallback: ['', ' '] shows it, while ['a', '', 'b'] is drawn with
  // its empty line.
  const text = data.patterns.join('\n');
  return (
    <FlowNodeCard nodeId={id} type="trigger.message" selected={selected} title="text" split>
      <div dir="auto" className="whitespace-pre-wrap wrap-anywhere">
        {text.trim() ? text : 'الگو…'}
      </div>
    </FlowNodeCard>
  );
});

/**
 * Shows the first pattern that is not blank, so ['', 'hi'] gives hi. A match mode without a label
 * is shown as exact.
 */
export const SkipMessageNodeCard = card<'trigger.skipMessage'>(({ id, data, selected }) => (
  <FlowNodeCard nodeId={id} type="trigger.skipMessage" selected={selected}>
    <div className="truncate">{data.patterns.find((pattern) => pattern.trim()) ?? 'متن…'}</div>
    <div className="text-[10px] opacity-80">{`${matchModeLabels[data.match] ?? matchModeLabels.exact} · اجرا نشود`}</div>
  </FlowNodeCard>
));

export const JoinNodeCard = card<'trigger.join'>(({ id, selected }) => (
  <FlowNodeCard nodeId={id} type="trigger.join" selected={selected} title="START" />
));

export const InsultNodeCard = card<'trigger.insult'>(({ id, selected }) => (
  <FlowNodeCard nodeId={id} type="trigger.insult" selected={selected}>
    پیام توهین‌آمیز
  </FlowNodeCard>
));
