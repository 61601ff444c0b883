import { type ComponentType, memo } from 'react';
import type { FlowNodeData, FlowNodeKind } from '#rules/records/botFlow.ts';

export interface CardProps<Kind extends FlowNodeKind> {
  id: string;
  data: FlowNodeData[Kind];
  selected: boolean;
}

/** A number that is just being typed may be none yet. */
export const secondsText = (seconds: number) => `${Number.isNaN(seconds) ? '؟' : seconds} ثانیه`;

/** The canvas also passes the position: without this, moved cards would be drawn again. */
export const card = <Kind extends FlowNodeKind>(Card: ComponentType<CardProps<Kind>>) =>
  memo(
    Card,
    (last, next) => last.data === next.data && last.selected === next.selected && last.id === next.id,
  );
