/*
 * Draws the card shared by the node kinds and fits its height to the canvas grid. The content is
 * measured after layout, the result is kept in state, and `heightFor` rounds it up to whole cells.
 * A resize observer repeats this when the text changes or wraps, and tells the canvas when handles
 * may have moved. Colours, outputs and the default title follow from the node's `type`.
 */
import { useUpdateNodeInternals } from '@xyflow/react';
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { hasInput, nodeOutputs } from '#rules/bot-flow/nodes.ts';
import { nodeDescriptors } from '#rules/bot-flow/vocabulary.ts';
import type { FlowNodeKind } from '#rules/records/botFlow.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { flowGridSize } from '../store/canvasElements.ts';
import { nodeColors } from '../store/nodeColors.ts';
import { handleLabels, InputHandle, OutputHandle } from './FlowHandles.tsx';

/**
 * Part of the card's height, since the card is a border box. With a grid of 20, say, content of 50
 * needs 54 with both borders and gets 60.
 */
const flowCardBorder = 2;
const flowCardMinWidth = 4 * flowGridSize;
/**
 * A split card with short text fills this exactly: header and body each take one cell less one
 * border, and the two borders make up the rest.
 */
const flowCardMinHeight = 2 * flowGridSize;
/** Of a split card, with the top border. */
const flowCardHeaderHeight = flowGridSize;

/** A whole number of grid cells. */
const heightFor = (content: number) =>
  Math.max(flowCardMinHeight, Math.ceil((content + 2 * flowCardBorder) / flowGridSize) * flowGridSize);

interface FlowNodeCardProps {
  nodeId: string;
  type: FlowNodeKind;
  selected: boolean;
  title?: string;
  /** With a header and a body, each for itself. */
  split?: boolean;
  children?: ReactNode;
}

export function FlowNodeCard({
  nodeId,
  type,
  selected,
  title = nodeDescriptors[type].label,
  split = false,
  children,
}: FlowNodeCardProps) {
  // Points at the inner element, whose height comes from its content. Measuring the card would
  // return the height that was set from the measurement.
  const content = useRef<HTMLDivElement>(null);
  const [contentHeight, setContentHeight] = useState(0);
  const updateNodeInternals = useUpdateNodeInternals();
  const outputs = nodeOutputs(type);
  // One labelled output is enough to give each output a row; otherwise only the first output is
  // drawn, on the card's edge.
  const hasRows = outputs.some((output) => handleLabels[output]);
  const { face, border, text } = nodeColors[type];

  // A layout effect runs before the browser paints, so the first height of 0 is never seen.
  useLayoutEffect(() => {
    const element = content.current;
    if (!element) return;
    let height = element.offsetHeight;
    setContentHeight(height);
    const observer = new ResizeObserver(() => {
      // The observer also reports when it starts and when only the width changes; neither needs a
      // new height.
      if (element.offsetHeight === height) return;
      height = element.offsetHeight;
      setContentHeight(height);
      // Rows can move inside a card that keeps its size, which the canvas doesn't notice.
      if (hasRows) updateNodeInternals(nodeId);
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, [hasRows, nodeId, updateNodeInternals]);

  // A handle is placed within its nearest positioned ancestor. In a row that is the row, which
  // puts the handle beside its label; the input and a lone output belong to the card itself. The
  // dashed frame ignores the pointer, so a selected card can still be clicked and dragged.
  return (
    <div
      dir="rtl"
      className="relative box-border flex w-max flex-col justify-center rounded-lg shadow-md"
      style={{
        minWidth: flowCardMinWidth,
        maxWidth: (split ? 16 : 8) * flowGridSize,
        height: heightFor(contentHeight),
        border: `${flowCardBorder}px solid ${border}`,
        backgroundColor: face,
        color: text,
      }}
    >
      <div ref={content} className="flex flex-col">
        {split ? (
          <>
            <div
              className="flex items-center rounded-t-md border-b border-white/25 bg-black/25 px-2 text-xs leading-none font-extrabold"
              style={{ height: flowCardHeaderHeight - flowCardBorder }}
            >
              {title}
            </div>
            <div
              className="flex flex-col justify-center px-2 text-xs leading-5 font-bold"
              style={{ minHeight: flowCardMinHeight - flowCardHeaderHeight - flowCardBorder }}
            >
              {children}
            </div>
          </>
        ) : (
          <div className="flex flex-col items-center px-3 py-0.5 text-center leading-4">
            <div className="text-xs font-black">{title}</div>
            {children && <div className="w-full text-xs font-bold">{children}</div>}
          </div>
        )}
        {hasRows &&
          outputs.map((output) => (
            <div key={output} className="relative mt-2 flex h-4 items-center px-3 text-[10px] font-black">
              {handleLabels[output]}
              <OutputHandle type={type} id={output} title={handleLabels[output] ?? ''} />
            </div>
          ))}
      </div>
      {hasInput(type) && <InputHandle />}
      {!hasRows && outputs[0] && (
        <OutputHandle type={type} id={outputs[0]} title="کلیک یا بکش تا نود بعدی وصل شود" />
      )}
      <div
        className={joinClasses(
          'pointer-events-none absolute inset-0.5 rounded-sm border border-dashed border-white',
          !selected && 'hidden',
        )}
      />
    </div>
  );
}
