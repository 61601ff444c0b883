import { Handle, Position } from '@xyflow/react';
import type { FlowHandle, FlowNodeKind } from '#rules/records/botFlow.ts';
import { nodeColors } from '../store/nodeColors.ts';

/** Texts of the rows in which outputs stand; the others stand alone on the card's edge. */
export const handleLabels: Partial<Record<FlowHandle, string>> = { yes: 'بله', no: 'خیر' };

/** The card's border lies outside of what handles are placed in. */
const onEdge = -2;

export const InputHandle = () => (
  <Handle type="target" position={Position.Left} className="flow-handle size-3" style={{ left: onEdge }} />
);

interface OutputHandleProps {
  type: FlowNodeKind;
  id: FlowHandle;
  title: string;
}

export const OutputHandle = ({ type, id, title }: OutputHandleProps) => (
  <Handle
    type="source"
    position={Position.Right}
    id={id}
    title={title}
    className="flow-handle size-3.5"
    style={{ right: onEdge, backgroundColor: nodeColors[type].handle }}
  />
);
